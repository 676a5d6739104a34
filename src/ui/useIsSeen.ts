/*
 * Joins three signals into one answer: an IntersectionObserver, the activation of a kept-alive
 * page and the visibility of the document. One that says no is enough for false.
 */
import { computed, onActivated, onBeforeUnmount, onDeactivated, onMounted, ref, type Ref } from 'vue'

/** Whether the merchant can see the element: in view, on the screen in front, on a page that is not hidden. */
export function useIsSeen(element: () => Element | null | undefined): Readonly<Ref<boolean>> {
  // Stays true where there is no element or no observer, so the other two signals decide alone.
  const isInView = ref(true)
  const isPageActive = ref(true)
  const isDocumentVisible = ref(document.visibilityState === 'visible')

  const follow = () => (isDocumentVisible.value = document.visibilityState === 'visible')
  let observer: IntersectionObserver | undefined
  onMounted(() => {
    document.addEventListener('visibilitychange', follow)
    // Asked once, at mounting: an element that appears or is replaced later is not followed.
    const watched = element()
    if (!watched || !('IntersectionObserver' in window)) return
    observer = new IntersectionObserver(
      (entries) => (isInView.value = entries.at(-1)?.isIntersecting === true),
      { threshold: 0.2 },
    )
    observer.observe(watched)
  })
  onBeforeUnmount(() => {
    observer?.disconnect()
    document.removeEventListener('visibilitychange', follow)
  })
  onActivated(() => (isPageActive.value = true))
  onDeactivated(() => (isPageActive.value = false))

  return computed(() => isInView.value && isPageActive.value && isDocumentVisible.value)
}
