import { computed, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { SUPPORT_EMAIL } from '@/core/contact'
import { latestWins } from '@/core/async/latestWins'
import { errorReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { previousEntry } from '@/core/navigation/previousEntry'
import { asText, oneOf } from '@/core/records'
import { characterCount } from '@/core/text/lengths'
import { REPORT_REASONS, type ReportReason } from '../api'
import { feedbackFailure, sendFeedback, type FeedbackWords } from '../sendFeedback'
import { useUnsent } from '../useUnsent'
import { keepReceipt } from './reportReceipt'

export const REPORT_SUBJECT_MAX = 200
export const REPORT_NOTE_MAX = 2000

type ReportDraft = { subjectText: string; reason: ReportReason | ''; note: string }

/** What the service may refuse, in the words of the form. */
const REFUSALS: Readonly<Record<string, string>> = {
  report_subject_too_long: 'set.report.errSubjectLong',
  report_note_too_long: 'set.report.errNoteLong',
  invalid_report_reason: 'aiReport.errReason',
}

function reportFailure(error: unknown): string {
  const known = REFUSALS[errorReason(error)]
  return known ? t(known) : feedbackFailure(error, t('aiReport.failed', { email: SUPPORT_EMAIL }))
}

/** For a service that does not know reports of AI content yet. */
function inPlainWords({ reportSubjectText, reportReason, content }: FeedbackWords): FeedbackWords {
  const line = t('aiReport.legacyLine', {
    subject: reportSubjectText ?? t('set.report.unspecified'),
    reason: t(`aiReport.reasons.${reportReason}`),
  })
  const whole = [...(content ? `${line}\n${content}` : line)]
  return { category: 'content', content: whole.slice(0, REPORT_NOTE_MAX).join('') }
}

/** A report of something that AI made and that the merchant names in words. */
export function useReportForm(busy: (isBusy: boolean) => void) {
  const route = useRoute()
  const router = useRouter()
  const { fields: draft, sending } = useUnsent<ReportDraft>(
    ['tarvo-settings-report-draft-v1', ''],
    ({ subjectText, reason, note }) => ({
      subjectText: asText(subjectText),
      reason: oneOf(REPORT_REASONS, reason) ?? '',
      note: asText(note),
    }),
  )
  const hasTried = ref(false)
  const refusal = ref('')
  const isSubmitting = ref(false)
  watch(draft, () => (refusal.value = ''), { deep: true })

  const isLonger = (text: string, max: number) => characterCount(text.trim()) > max
  const problems = computed(() => {
    const { subjectText, reason, note } = draft.value
    return {
      subject: isLonger(subjectText, REPORT_SUBJECT_MAX) ? t('set.report.errSubjectLong') : '',
      reason: hasTried.value && !reason ? t('aiReport.errReason') : '',
      note: isLonger(note, REPORT_NOTE_MAX) ? t('set.report.errNoteLong') : '',
    }
  })

  function settle(): void {
    isSubmitting.value = false
    busy(false)
  }

  const begin = latestWins()
  async function submit(): Promise<void> {
    if (isSubmitting.value) return
    hasTried.value = true
    refusal.value = ''
    const { subjectText, reason, note } = draft.value
    if (!reason || Object.values(problems.value).some((problem) => problem)) return

    const isCurrent = begin()
    const sent = { subjectText: subjectText.trim(), reason, note: note.trim() }
    const words: FeedbackWords = {
      category: 'ai_report',
      content: sent.note,
      reportSubjectText: sent.subjectText || undefined,
      reportReason: reason,
    }
    const empty = sending()
    isSubmitting.value = true
    busy(true)
    try {
      const page = previousEntry() ?? route.fullPath
      const { id, createdAt } = await sendFeedback({
        about: 'report',
        words,
        page,
        plainWords: inPlainWords(words),
      })
      empty()
      hasTried.value = false
      settle()
      if (!isCurrent()) return
      const state = keepReceipt({ ...sent, id, createdAt: createdAt || new Date().toISOString() })
      await router.push({ path: '/settings/report-result', query: id ? { id } : {}, state })
    } catch (error) {
      settle()
      if (isCurrent()) refusal.value = reportFailure(error)
    }
  }

  return { draft, problems, refusal, isSubmitting, submit }
}
