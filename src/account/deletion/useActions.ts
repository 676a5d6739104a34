import { ref, watch } from 'vue'
import type { FormError } from '@/account/shared/formError'
import { latestWins } from '@/core/async/latestWins'

type Action = 'send' | 'verify' | 'cancel'

/** What the merchant sets off: one thing at a time, told to the page, which stays open meanwhile. */
export function useActions(tellBusy: (isBusy: boolean) => void) {
  const running = ref<Action | ''>('')
  const error = ref<FormError | null>(null)
  // The page asks in the same moment whether it may move on.
  watch(running, (action) => tellBusy(action !== ''), { flush: 'sync' })

  const begin = latestWins()
  /** The answer, or null when there is none, or nobody left who waits for it. */
  async function run<T>(
    action: Action,
    call: () => Promise<T>,
    onRefusal: (refusal: unknown) => void,
  ): Promise<T | null> {
    if (running.value) return null
    const isCurrent = begin()
    error.value = null
    running.value = action
    try {
      const answer = await call()
      return isCurrent() ? answer : null
    } catch (refusal) {
      if (isCurrent()) onRefusal(refusal)
      return null
    } finally {
      running.value = ''
    }
  }

  return { running, error, run }
}

export type Actions = ReturnType<typeof useActions>
