import { changeErrorText } from '@/core/async/applyChange'
import { SUPPORT_EMAIL } from '@/core/contact'
import { errorReason } from '@/core/http/errors'
import type { MediaItem } from '@/core/media/mediaItem'
import { t } from '@/core/messages/catalog'
import type { ReportReason } from '../api'
import type { FeedbackWords } from '../sendFeedback'

export interface ReportSubject {
  /** A saved ad, or a character of the merchant's own. */
  kind: 'ad' | 'character'
  id: number
}

/** What a merchant says about it. */
export interface Report {
  subject: ReportSubject
  reason: ReportReason
  note: string
  media: readonly MediaItem[]
  /** The place of the reported medium. */
  medium: number
}

/** Of what is reported on the spot, and of what is told on a page of its own. */
export const MAX_NOTE = 500
export const REPORT_NOTE_MAX = 2000

export const subjectKey = ({ kind, id }: ReportSubject) => `${kind}:${id}`
export const subjectText = ({ kind, id }: ReportSubject) => t(`aiReport.subject.${kind}`, { id })

export function reportWords({ subject, reason, note, media, medium }: Report): FeedbackWords {
  return {
    category: 'ai_report',
    content: note.trim(),
    reportSubject: subjectKey(subject),
    reportReason: reason,
    reportMediaUrl: media[medium]?.url || undefined,
  }
}

/** A report in words, for a service that does not know reports of AI content yet. */
export function inPlainWords(subject: string, reason: ReportReason, note: string): FeedbackWords {
  const line = t('aiReport.legacyLine', { subject, reason: t(`aiReport.reasons.${reason}`) })
  const whole = [...(note ? `${line}\n${note}` : line)]
  return { category: 'content', content: whole.slice(0, REPORT_NOTE_MAX).join('') }
}

export function reportInPlainWords({ subject, reason, note, media, medium }: Report): FeedbackWords {
  const place = media.length > 1 ? t('aiReport.pickItem', { n: medium + 1 }) : ''
  return inPlainWords([subjectText(subject), place].filter(Boolean).join(' · '), reason, note.trim())
}

export function reportFailure(error: unknown): string {
  if (errorReason(error) === 'report_unavailable') return t('aiReport.unavailable')
  return changeErrorText(error, t('aiReport.failed', { email: SUPPORT_EMAIL }))
}
