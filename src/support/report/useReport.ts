import { ref, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute } from 'vue-router'
import type { MediaItem } from '@/core/media/mediaItem'
import { asRecord, asText, oneOf } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import { typedLength } from '@/core/text/lengths'
import { REPORT_REASONS, type ReportReason } from '../api'
import { sendFeedback } from '../sendFeedback'
import {
  MAX_NOTE,
  reportFailure,
  reportInPlainWords,
  reportWords,
  subjectKey,
  type Report,
  type ReportSubject,
} from './report'

interface Reported {
  show: boolean
  subject: ReportSubject | undefined
  media: readonly MediaItem[]
  /** The place of the medium that the merchant saw last. */
  index: number
}

/** One report. What was entered about a subject stays until it was accepted. */
export function useReport(reported: () => Reported, submitted: () => void) {
  const { t } = useI18n()
  const route = useRoute()
  const reason = ref<ReportReason | ''>('')
  const note = ref('')
  const medium = ref(0)
  const error = ref('')
  const isSubmitting = ref(false)
  const isDone = ref(false)

  function unsent() {
    const { subject } = reported()
    const user = useUserStore().userInfo?.id
    return storedRecord<{ reason: ReportReason | ''; note: string }>({
      key: `${userKey('tarvo-ai-report-draft-v1', user)}:${subject ? subjectKey(subject) : ''}`,
      storage: 'work',
      read(value) {
        const { reason, note } = asRecord(value)
        return { reason: oneOf(REPORT_REASONS, reason) ?? '', note: asText(note) }
      },
    })
  }

  function begin(): void {
    const { media, index } = reported()
    const kept = unsent().read()
    reason.value = kept?.reason ?? ''
    note.value = kept?.note ?? ''
    isDone.value = false
    medium.value = Math.max(0, Math.min(Math.trunc(index) || 0, media.length - 1))
    error.value = ''
  }
  watch(
    () => reported().show,
    (isShown) => isShown && begin(),
    { immediate: true },
  )
  watch([reason, note], () => {
    error.value = ''
    if (reason.value || note.value) unsent().write({ reason: reason.value, note: note.value })
    else unsent().remove()
  })

  const send = (report: Report) =>
    sendFeedback({
      about: subjectKey(report.subject),
      words: reportWords(report),
      page: route.fullPath,
      plainWords: reportInPlainWords(report),
    })

  async function submit(): Promise<void> {
    const { subject, media } = reported()
    if (isSubmitting.value || isDone.value || !subject) return
    if (!reason.value) error.value = t('aiReport.errReason')
    else if (typedLength(note.value) > MAX_NOTE) error.value = t('aiReport.errLong')
    else {
      error.value = ''
      isSubmitting.value = true
      const entered = unsent()
      try {
        await send({ subject, reason: reason.value, note: note.value, media, medium: medium.value })
        isDone.value = true
        entered.remove()
        submitted()
      } catch (failure) {
        error.value = reportFailure(failure)
      } finally {
        isSubmitting.value = false
      }
    }
  }

  return { reason, note, medium, error, isSubmitting, isDone, submit }
}
