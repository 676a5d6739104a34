import { watch, type WatchSource } from 'vue'

const LASTS = 400

/**
 * For what comes up where a finger has just tapped: tells whether a tap came before the change of `source` had been
 * seen for a moment, as the second half of a double tap does. On a slow phone both the change and the tap's event are
 * late, so it counts when the change was drawn and when the finger came down.
 *
 * A second tap that meets another control is dropped everywhere (`ignoreSecondTaps`). This is for a control that has
 * come to do something else, and for a change that came later than the tap.
 */
export function useDoubleTap(source: WatchSource): (tap: Event) => boolean {
  let seenAt = -Infinity
  watch(
    source,
    () => {
      seenAt = Infinity
      requestAnimationFrame(() => (seenAt = performance.now()))
    },
    { flush: 'post' },
  )
  return ({ timeStamp }) => timeStamp - seenAt < LASTS
}
