/*
 * Joins a stored draft, the page's query and the shared support form into one feedback form. The
 * draft is restored first and the query laid over it, then the query is cleared of what was taken.
 * Problems are computed from the draft and the template's state, and sending goes ahead only when
 * there are none. A ticket that comes back sets `ticketId`, which `again` clears.
 */
import { computed, ref } from 'vue'
import { useRoute } from 'vue-router'
import { changeErrorText } from '@/core/async/applyChange'
import { errorReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useSupportForm } from '../useSupportForm'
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
  // The template's key is part of the storage name, which keeps its draft apart from general
  // feedback and from other templates.
  const unsent = useUnsent(
    ['tarvo-feedback-draft-v1', isAboutTemplate ? `:template:${templateKey}` : ''],
    (stored) => readFeedbackDraft(stored, isAboutTemplate),
  )
  const draft = unsent.fields

  // Once: whatever the merchant types instead must outlive a reload and a way back.
  Object.assign(draft.value, filledIn(route.query, isAboutTemplate))
  const writeQuery = usePageQuery({ staysInPlace: true })
  void writeQuery(({ category, orderNo, ...others }) => (category || orderNo ? others : null))

  /** 0 for one without a number; null before anything was sent. */
  const ticketId = ref<number | null>(null)

  const found = computed(() => feedbackProblems(draft.value, template?.state.value ?? 'ready'))
  const form = useSupportForm({
    unsent,
    // Tests `found` and not `problems`, which holds back most of them before the first try.
    compose() {
      if (Object.keys(found.value).length) return null
      const words = feedbackWords(draft.value, templateKey)
      return { about: templateKey || 'app', words, plainWords: feedbackInPlainWords(words) }
    },
    explain(error) {
      if (!template || errorReason(error) !== 'template_unavailable')
        return changeErrorText(error, t('set.feedbackFailed'))
      // Marking the template makes `found` name it as unavailable, so the refusal stays empty and
      // the same thing is not said twice.
      template.markUnavailable()
      return ''
    },
    busy,
  })
  const { hasTried, refusal, isSubmitting } = form
  // An untouched form lacks a category and content but shows no error for them; a contact that is
  // too long shows at once.
  const problems = computed<FeedbackProblems>(() =>
    hasTried.value ? found.value : { contact: found.value.contact },
  )

  async function submit(): Promise<void> {
    const ticket = await form.submit()
    // The test is on the ticket and not on its id, so an id of 0 still counts as sent.
    if (ticket) ticketId.value = ticket.id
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
