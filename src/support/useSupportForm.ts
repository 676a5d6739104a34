import { ref } from 'vue'
import { useRoute } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { previousEntry } from '@/core/navigation/previousEntry'
import type { TicketStub } from './api'
import { sendFeedback, type Feedback } from './sendFeedback'
import type { Unsent } from './useUnsent'

interface Rules {
  unsent: Pick<Unsent<unknown>, 'sending'>
  /** What the form says; null while something in it must be put right. */
  compose: () => Omit<Feedback, 'page'> | null
  /** Why it was refused; empty where the form itself tells. */
  explain: (error: unknown) => string
  /** The merchant waits for the service. */
  busy: (isBusy: boolean) => void
}

/** A form whose words go to support. */
export function useSupportForm({ unsent, compose, explain, busy }: Rules) {
  const route = useRoute()
  const begin = latestWins()
  /** From then on it says what is missing. */
  const hasTried = ref(false)
  const refusal = ref('')
  const isSubmitting = ref(false)

  function settle(): void {
    isSubmitting.value = false
    busy(false)
  }

  /** The new ticket; null where there is none, or nobody waits for it any longer. */
  async function submit(): Promise<TicketStub | null> {
    if (isSubmitting.value) return null
    hasTried.value = true
    refusal.value = ''
    const feedback = compose()
    if (!feedback) return null

    const isCurrent = begin()
    const empty = unsent.sending()
    isSubmitting.value = true
    busy(true)
    try {
      const ticket = await sendFeedback({ ...feedback, page: previousEntry() ?? route.fullPath })
      empty()
      hasTried.value = false
      settle()
      return isCurrent() ? ticket : null
    } catch (error) {
      settle()
      if (isCurrent()) refusal.value = explain(error)
      return null
    }
  }

  return { hasTried, refusal, isSubmitting, submit }
}
