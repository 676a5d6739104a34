import type { MediaItem } from '@/core/media/mediaItem'
import type { FeedbackSubmission, ReportReason } from '../api'
import { SUPPORT_EMAIL } from '@/core/contact'
import { ApiError, errorReason, serviceErrorText } from '@/core/http/errors'
import { characterCount } from '@/core/text/lengths'
import type { Translate } from '@/core/messages/catalog'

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

/** Where a report comes from. */
export type ReportOrigin = Pick<
  FeedbackSubmission,
  'requestId' | 'page' | 'appVersion' | 'platform' | 'locale'
>

export const MAX_NOTE = 500

export const noteLength = (note: string) => characterCount(note.trim())
export const subjectKey = ({ kind, id }: ReportSubject) => `${kind}:${id}`
export const subjectText = (translate: Translate, { kind, id }: ReportSubject) =>
  translate(`aiReport.subject.${kind}`, { id })

export function reportSubmission(report: Report, origin: ReportOrigin): FeedbackSubmission {
  const { subject, reason, note, media, medium } = report
  return {
    ...origin,
    category: 'ai_report',
    content: note.trim(),
    reportSubject: subjectKey(subject),
    reportReason: reason,
    reportMediaUrl: media[medium]?.url || undefined,
  }
}

/** The same in words, for a service that does not know reports of AI content yet. */
export function reportInWords(
  translate: Translate,
  report: Report,
  origin: ReportOrigin,
): FeedbackSubmission {
  const { subject, reason, note, media, medium } = report
  const subjectParts = [
    subjectText(translate, subject),
    ...(media.length > 1 ? [translate('aiReport.pickItem', { n: medium + 1 })] : []),
  ]
  const line = translate('aiReport.legacyLine', {
    subject: subjectParts.join(' · '),
    reason: translate(`aiReport.reasons.${reason}`),
  })
  return { ...origin, category: 'content', content: [line, note.trim()].filter(Boolean).join('\n') }
}

/** Such a service refuses the category, and gives no reason. */
export function wantsWords(error: unknown): boolean {
  return error instanceof ApiError && error.code === 400 && !errorReason(error)
}

export function reportFailure(translate: Translate, error: unknown): string {
  if (errorReason(error) === 'report_unavailable') return translate('aiReport.unavailable')
  return serviceErrorText(error) || translate('aiReport.failed', { email: SUPPORT_EMAIL })
}
