import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord, asText, hasId, isId, readAsIs, readEach } from '@/core/records'

const silent = { silent: true }

/** In the order in which a report offers them. */
export const REPORT_REASONS = ['sexual', 'violence', 'hate', 'infringement', 'misleading', 'other'] as const
export type ReportReason = (typeof REPORT_REASONS)[number]

export type FeedbackCategory = 'usage' | 'feature' | 'content' | 'billing' | 'other' | 'ai_report'

export interface FeedbackSubmission {
  /** A repeat carries the same one, so that it makes no second ticket. */
  requestId: string
  category: FeedbackCategory
  content: string
  contact?: string
  orderNo?: string
  templateKey?: string
  /** "ad:" or "character:" and the id. */
  reportSubject?: string
  /** The reported thing in the merchant's own words. */
  reportSubjectText?: string
  reportReason?: ReportReason
  reportMediaUrl?: string
  /** The app's address that it is about, at most 200 characters. */
  page: string
  appVersion: string
  platform: 'app' | 'web'
  locale: string
}

export interface FeedbackReply {
  id: number
  body: string
  createdAt: string
}

export interface FeedbackTicket {
  id: number
  category: FeedbackCategory | (string & {})
  content: string
  /** Anything but "resolved" is open. */
  status?: 'resolved' | (string & {})
  replied?: boolean
  replies?: FeedbackReply[]
  /** Content and replies were removed when their time was over. */
  deidentified?: boolean
  templateName?: string
  reportReason?: ReportReason
  reportSubject?: string
  reportSubjectText?: string
  reportedOrderNo?: string
  createdAt: string
}

function readTicket(value: unknown): FeedbackTicket | null {
  if (!hasId(value)) return null
  const ticket = value as FeedbackTicket
  return {
    ...ticket,
    content: asText(ticket.content),
    replies: readEach(ticket.replies, readAsIs<FeedbackReply>),
  }
}

/** What the service tells of a ticket that it has just made. */
export interface TicketStub {
  /** 0 when the service gave no number. */
  id: number
  /** Empty from an older service. */
  createdAt: string
}

function readStub(value: unknown): TicketStub {
  const { id, createdAt } = asRecord(value)
  return { id: isId(id) ? id : 0, createdAt: asText(createdAt) }
}

export function createFeedback(submission: FeedbackSubmission) {
  return readAnswer(apiClient.post('/feedback', submission, silent), readStub)
}

/** The newest tickets, or those before the last one already shown. */
export function listMyFeedback(before?: number) {
  const answer = apiClient.get('/feedback/mine', { ...silent, params: before ? { before } : undefined })
  return readAnswer(answer, (value) => {
    const { list, hasMore } = asRecord(value)
    return { list: readEach(list, readTicket), hasMore: hasMore === true }
  })
}

export function getMyFeedback(id: number) {
  return readAnswer(apiClient.get(path`/feedback/mine/${id}`, silent), readTicket)
}
