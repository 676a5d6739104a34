import { isCalm } from './isCalm'

/** What is left of the speed after each millisecond, as an iPhone has it. */
const GLIDE = 0.998

type Finger = Pick<PointerEvent, 'clientX' | 'timeStamp'>

/**
 * Scrolls a strip with the finger and lets it glide on. A phone that did this by itself would not give the finger back
 * for a drag.
 */
export function fingerScroll(strip: HTMLElement, start: Finger) {
  let last = start
  let speed = 0
  let place = strip.scrollLeft

  function scroll(by: number): boolean {
    place += by
    const before = strip.scrollLeft
    strip.scrollLeft = place
    return strip.scrollLeft !== before
  }

  function follow(finger: Finger): void {
    const moved = last.clientX - finger.clientX
    speed = (speed + moved / Math.max(1, finger.timeStamp - last.timeStamp)) / 2
    last = finger
    scroll(moved)
  }

  function letGo(timeStamp: number): void {
    if (isCalm() || timeStamp - last.timeStamp > 60) return
    let time = performance.now()
    let frame = requestAnimationFrame(function glide(now) {
      const elapsed = Math.max(0, now - time)
      time = now
      speed *= GLIDE ** elapsed
      if (Math.abs(speed) > 0.02 && (scroll(speed * elapsed) || elapsed < 1))
        frame = requestAnimationFrame(glide)
    })
    strip.addEventListener('pointerdown', () => cancelAnimationFrame(frame), { once: true })
  }

  return { follow, letGo }
}
