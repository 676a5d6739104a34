import { SUPPORT_EMAIL } from '@/core/contact'
import { errorReason } from '@/core/http/errors'
import type { MediaItem } from '@/core/media/mediaItem'
import { t } from '@/core/messages/catalog'
import type { ReportReason } from '../api'
import { feedbackFailure, type FeedbackWords } from '../sendFeedback'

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

export const MAX_NOTE = 500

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

/** The same in words, for a service that does not know reports of AI content yet. */
export function reportInPlainWords({ subject, reason, note, media, medium }: Report): FeedbackWords {
  const subjectParts = [
    subjectText(subject),
    ...(media.length > 1 ? [t('aiReport.pickItem', { n: medium + 1 })] : []),
  ]
  const line = t('aiReport.legacyLine', {
    subject: subjectParts.join(' · '),
    reason: t(`aiReport.reasons.${reason}`),
  })
  return { category: 'content', content: [line, note.trim()].filter(Boolean).join('\n') }
}

export function reportFailure(error: unknown): string {
  if (errorReason(error) === 'report_unavailable') return t('aiReport.unavailable')
  return feedbackFailure(error, t('aiReport.failed', { email: SUPPORT_EMAIL }))
}
