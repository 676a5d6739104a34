import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/** What takes the focus comes to rest above a bar at the end of the screen, as long as that stays there. */
export function useClearOfBar(
  bar: Readonly<Ref<HTMLElement | null>>,
  stays: (height: number) => boolean = () => true,
): () => void {
  function keepClear(pixels: number): void {
    document.documentElement.style.scrollPaddingBlockEnd = pixels ? `${pixels}px` : ''
  }
  function measure(): void {
    if (!bar.value) return
    // It has no height when its page is put away.
    const height = bar.value.offsetHeight
    const below = parseFloat(getComputedStyle(bar.value).bottom) || 0
    keepClear(height && stays(height) ? height + below : 0)
  }

  const resizing = new ResizeObserver(measure)
  onMounted(() => {
    if (bar.value) resizing.observe(bar.value)
    window.addEventListener('resize', measure)
  })
  onBeforeUnmount(() => {
    resizing.disconnect()
    keepClear(0)
    window.removeEventListener('resize', measure)
  })
  return measure
}
