import { onScopeDispose, ref, type Ref } from 'vue'
import { isCovered } from '@/core/inert'

/** Counts down from so many seconds, of which only those count in which somebody can look at the page. */
export function useSeenSeconds(seconds: number, onOver: () => void): Ref<number> {
  const left = ref(seconds)
  const clock = setInterval(() => {
    if (document.visibilityState === 'hidden' || isCovered()) return
    if (--left.value === 0) onOver()
  }, 1000)
  onScopeDispose(() => clearInterval(clock))
  return left
}
