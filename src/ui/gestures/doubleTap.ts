import { watch, type WatchSource } from 'vue'

const LASTS = 400

/**
 * For what comes up where a finger has just tapped: tells whether a tap comes so soon after `source` changed that it
 * is the second half of the double tap which changed it.
 */
export function useDoubleTap(source: WatchSource): () => boolean {
  let changedAt = -Infinity
  watch(source, () => (changedAt = performance.now()), { flush: 'sync' })
  return () => performance.now() - changedAt < LASTS
}
