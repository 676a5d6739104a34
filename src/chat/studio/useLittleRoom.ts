import { onScopeDispose, readonly, ref, type Ref } from 'vue'

/** In lines of text, more or less: an iPhone's keyboard leaves half of it. */
const ENOUGH_REM = 37.5

/** Whether little of the screen is left beside the keyboard, which shrinks the window on some phones and covers it on others. */
export function useLittleRoom(): Readonly<Ref<boolean>> {
  const isLittle = ref(false)
  const view = window.visualViewport
  if (!view) return isLittle

  function measure(): void {
    if (!view) return
    const rem = parseFloat(getComputedStyle(document.documentElement).fontSize) || 16
    isLittle.value = view.height * view.scale < ENOUGH_REM * rem
  }
  measure()
  view.addEventListener('resize', measure)
  onScopeDispose(() => view.removeEventListener('resize', measure))
  return readonly(isLittle)
}
