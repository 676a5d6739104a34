import { computed, ref } from 'vue'
import { useRoute } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { errorReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { previousEntry } from '@/core/navigation/previousEntry'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { feedbackFailure, sendFeedback } from '../sendFeedback'
import { useUnsent } from '../useUnsent'
import {
  feedbackInPlainWords,
  feedbackProblems,
  feedbackWords,
  filledIn,
  readFeedbackDraft,
  type FeedbackProblems,
} from './feedbackDraft'
import type { LinkedTemplate } from './useLinkedTemplate'

/** Feedback on the app, or on one template. */
export function useFeedbackForm(
  templateKey: string,
  template: LinkedTemplate | null,
  busy: (isBusy: boolean) => void,
) {
  const route = useRoute()
  const isAboutTemplate = template !== null
  const { fields: draft, sending } = useUnsent(
    ['tarvo-feedback-draft-v1', isAboutTemplate ? `:template:${templateKey}` : ''],
    (stored) => readFeedbackDraft(stored, isAboutTemplate),
  )

  // Once: whatever the merchant types instead must outlive a reload and a way back.
  Object.assign(draft.value, filledIn(route.query, isAboutTemplate))
  const writeQuery = usePageQuery({ staysInPlace: true })
  void writeQuery(({ category, orderNo, ...others }) => (category || orderNo ? others : null))

  const hasTried = ref(false)
  const refusal = ref('')
  const isSubmitting = ref(false)
  /** 0 for one without a number; null before anything was sent. */
  const ticketId = ref<number | null>(null)

  const found = computed(() => feedbackProblems(draft.value, template?.state.value ?? 'ready'))
  const problems = computed<FeedbackProblems>(() =>
    hasTried.value ? found.value : { contact: found.value.contact },
  )

  function tell(error: unknown): void {
    if (template && errorReason(error) === 'template_unavailable') template.markUnavailable()
    else refusal.value = feedbackFailure(error, t('set.feedbackFailed'))
  }

  const begin = latestWins()
  async function submit(): Promise<void> {
    if (isSubmitting.value) return
    hasTried.value = true
    refusal.value = ''
    if (Object.keys(found.value).length) return

    const isCurrent = begin()
    const words = feedbackWords(draft.value, templateKey)
    const empty = sending()
    isSubmitting.value = true
    busy(true)
    try {
      const page = previousEntry() ?? route.fullPath
      const { id } = await sendFeedback({
        about: templateKey || 'app',
        words,
        page,
        plainWords: feedbackInPlainWords(words),
      })
      empty()
      if (isCurrent()) ticketId.value = id
      hasTried.value = false
    } catch (error) {
      if (isCurrent()) tell(error)
    }
    isSubmitting.value = false
    busy(false)
  }

  return {
    draft,
    problems,
    /** What the service said, or a failure in our words. */
    refusal,
    isSubmitting,
    ticketId,
    submit,
    again: () => void (ticketId.value = null),
  }
}
