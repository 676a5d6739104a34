import { computed, watch } from 'vue'
import { useRouter } from 'vue-router'
import { changeErrorText } from '@/core/async/applyChange'
import { SUPPORT_EMAIL } from '@/core/contact'
import { errorReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { asText, oneOf } from '@/core/records'
import { typedLength } from '@/core/text/lengths'
import { REPORT_REASONS, type ReportReason } from '../api'
import type { FeedbackWords } from '../sendFeedback'
import { useSupportForm } from '../useSupportForm'
import { useUnsent } from '../useUnsent'
import { inPlainWords, REPORT_NOTE_MAX } from './report'
import { keepReceipt } from './reportReceipt'

export const REPORT_SUBJECT_MAX = 200

type ReportDraft = { subjectText: string; reason: ReportReason | ''; note: string }

/** What the service may refuse, in the words of the form. */
const REFUSALS: Readonly<Record<string, string>> = {
  report_subject_too_long: 'set.report.errSubjectLong',
  report_note_too_long: 'set.report.errNoteLong',
  invalid_report_reason: 'aiReport.errReason',
}

function reportFailure(error: unknown): string {
  const known = REFUSALS[errorReason(error)]
  return known ? t(known) : changeErrorText(error, t('aiReport.failed', { email: SUPPORT_EMAIL }))
}

/** A report of something that AI made and that the merchant names in words. */
export function useReportForm(busy: (isBusy: boolean) => void) {
  const router = useRouter()
  const unsent = useUnsent<ReportDraft>(
    ['tarvo-settings-report-draft-v1', ''],
    ({ subjectText, reason, note }) => ({
      subjectText: asText(subjectText),
      reason: oneOf(REPORT_REASONS, reason) ?? '',
      note: asText(note),
    }),
  )
  const draft = unsent.fields

  const problems = computed(() => {
    const { subjectText, reason, note } = draft.value
    return {
      subject: typedLength(subjectText) > REPORT_SUBJECT_MAX ? t('set.report.errSubjectLong') : '',
      reason: hasTried.value && !reason ? t('aiReport.errReason') : '',
      note: typedLength(note) > REPORT_NOTE_MAX ? t('set.report.errNoteLong') : '',
    }
  })

  /** As it stands on the receipt. */
  const written = () => {
    const { subjectText, reason, note } = draft.value
    return { subjectText: subjectText.trim(), reason, note: note.trim() }
  }
  const { hasTried, refusal, isSubmitting, submit } = useSupportForm({
    unsent,
    compose() {
      const { subjectText, reason, note } = written()
      if (!reason || Object.values(problems.value).some(Boolean)) return null
      const words: FeedbackWords = {
        category: 'ai_report',
        content: note,
        reportSubjectText: subjectText || undefined,
        reportReason: reason,
      }
      const plainWords = inPlainWords(subjectText || t('set.report.unspecified'), reason, note)
      return { about: 'report', words, plainWords }
    },
    explain: reportFailure,
    busy,
  })
  watch(draft, () => (refusal.value = ''), { deep: true })

  return {
    draft,
    problems,
    refusal,
    isSubmitting,
    async submit(): Promise<void> {
      const sent = written()
      const ticket = await submit()
      if (!ticket) return
      const { id, createdAt } = ticket
      const state = keepReceipt({ ...sent, id, createdAt: createdAt || new Date().toISOString() })
      await router.push({ path: '/settings/report-result', query: id ? { id } : {}, state })
    },
  }
}
