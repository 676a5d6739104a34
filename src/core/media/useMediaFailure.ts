import { ref, watch, type Ref, type WatchSource } from 'vue'
import { comebacks } from '@/core/async/comebacks'

/**
 * Whether the picture or film at an address did not load, to be set by its error event. It is forgotten with another
 * address, and when things may be well again: then it is shown, and so fetched, once more.
 */
export function useMediaFailure(address: WatchSource): Ref<boolean> {
  const hasFailed = ref(false)
  watch([address, comebacks], () => (hasFailed.value = false))
  return hasFailed
}
