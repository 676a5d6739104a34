import { asText, isRecord, oneOf } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import { REPORT_REASONS, type FeedbackTicket } from '../api'
import { reportedThing } from '../tickets/ticketWords'

/** What the merchant has reported, as it stands on the slip afterwards. */
export interface ReportReceipt {
  ownerId: number
  /** Of the ticket; 0 when the service gave none. */
  id: number
  subjectText: string
  /** Empty for a ticket that names none. */
  reason: string
  note: string
  createdAt: string
}

const ownerId = () => useUserStore().userInfo?.id ?? 0

function readReceipt(value: unknown): ReportReceipt | null {
  if (!isRecord(value) || value.ownerId !== ownerId() || !asText(value.reason)) return null
  const id = Number(value.id)
  if (!(id >= 0)) return null
  return {
    ownerId: ownerId(),
    id,
    subjectText: asText(value.subjectText),
    reason: asText(value.reason),
    note: asText(value.note),
    createdAt: asText(value.createdAt),
  }
}

const lastReceipt = () =>
  storedRecord<ReportReceipt>({
    key: userKey('tarvo-settings-report-receipt-v1', ownerId()),
    storage: 'session',
    read: readReceipt,
  })

/** Keeps it for this visit, and gives what the page of the receipt finds in its place in the history. */
export function keepReceipt(receipt: Omit<ReportReceipt, 'ownerId'>) {
  const kept = { ownerId: ownerId(), ...receipt }
  lastReceipt().write(kept)
  return { reportReceipt: kept }
}

/** The receipt that the phone has for a ticket, or for the report that led to the page when that got no number. */
export function knownReceipt(id: number): ReportReceipt | null {
  const state: unknown = history.state
  const here = readReceipt(isRecord(state) ? state.reportReceipt : null)
  if (here && (!id || here.id === id)) return here
  const last = id ? lastReceipt().read() : null
  return last?.id === id ? last : null
}

/** Null for a ticket that is no report, or has been emptied. An older service keeps reports as feedback on content. */
export function receiptOf(ticket: FeedbackTicket | null, id: number): ReportReceipt | null {
  if (ticket?.id !== id || ticket.deidentified || !oneOf(['ai_report', 'content'], ticket.category))
    return null
  return {
    ownerId: ownerId(),
    id,
    subjectText: reportedThing(ticket),
    reason: oneOf(REPORT_REASONS, ticket.reportReason) ?? '',
    note: ticket.content,
    createdAt: ticket.createdAt,
  }
}
