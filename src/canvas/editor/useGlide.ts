import { nextTick, watch, type Ref, type WatchSource } from 'vue'
import { CANVAS_SIZES, type CanvasDoc } from '@/ads/canvas/canvasDoc'

const MARGIN = 40
const TIME = 220

/**
 * When its room changes, the ad is drawn once in its new size and glides there: drawing it on the way would be too much
 * for a slow phone.
 */
export function useGlide(
  stage: Readonly<Ref<HTMLElement | null>>,
  doc: Ref<CanvasDoc>,
  room: WatchSource[],
): void {
  function scaleIn({ clientWidth, clientHeight }: HTMLElement): number {
    const { width, height } = CANVAS_SIZES[doc.value.orientation]
    return Math.min((clientWidth - MARGIN) / width, (clientHeight - MARGIN) / height)
  }

  watch(room, async () => {
    const element = stage.value
    if (!element || matchMedia('(prefers-reduced-motion: reduce)').matches) return
    const before = { height: element.clientHeight, scale: scaleIn(element) }
    await nextTick()
    const shift = (before.height - element.clientHeight) / 2
    const growth = before.scale / scaleIn(element)
    if (!shift || !(growth > 0)) return
    element.animate([{ transform: `translateY(${shift}px) scale(${growth})` }, { transform: 'none' }], {
      duration: TIME,
      easing: 'cubic-bezier(0.22, 0.8, 0.26, 1)',
    })
  })
}
