import { t } from '@/core/messages/catalog'
import { isId, oneOf } from '@/core/records'
import { joined } from '@/core/text/joined'
import { characterCount, cutText } from '@/core/text/lengths'
import { REPORT_REASONS, type FeedbackTicket } from '../api'

const TICKET_CATEGORIES = ['usage', 'feature', 'content', 'billing', 'other', 'ai_report'] as const

/** The ticket that an address names, or 0. */
export function ticketIn({ id }: Readonly<Record<string, unknown>>): number {
  const number = Number(Array.isArray(id) ? id[0] : id)
  return isId(number) ? number : 0
}

/** What the ticket is about, on one line. */
export function ticketAbout({ category, templateName }: FeedbackTicket): string {
  const name = t(`set.feedbackCategory.${oneOf(TICKET_CATEGORIES, category) ?? 'other'}`)
  return joined(name, templateName && t('set.myFeedbackTemplate', { name: templateName }))
}

/** The reported ad or character, or what the merchant called it. Empty where the ticket names nothing. */
export function reportedThing({ reportSubject, reportSubjectText }: FeedbackTicket): string {
  const [, kind, id] = /^(ad|character):([1-9]\d{0,9})$/.exec(reportSubject ?? '') ?? []
  return kind ? t(`aiReport.subject.${kind}`, { id }) : (reportSubjectText ?? '').trim()
}

/** Why and what a report of AI content reports. */
export function reportLine(ticket: FeedbackTicket): string {
  if (ticket.category !== 'ai_report' || ticket.deidentified) return ''
  const reason = oneOf(REPORT_REASONS, ticket.reportReason)
  const subject = reportedThing(ticket)
  if (!reason && !subject) return ''
  return t('set.myFeedbackReport', {
    reason: t(reason ? `aiReport.reasons.${reason}` : 'set.feedbackCategory.other'),
    subject: subject || t('set.report.unspecified'),
  })
}

const MOST_CHARACTERS = 80
const MOST_LINES = 4

/** The beginning of a long text, or null for one that stands whole. */
export function beginningOf(content: string): string | null {
  const lines = content.split('\n')
  if (characterCount(content) <= MOST_CHARACTERS && lines.length <= MOST_LINES) return null
  return `${cutText(lines.slice(0, MOST_LINES).join('\n'), MOST_CHARACTERS).trimEnd()}…`
}
