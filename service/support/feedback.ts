import type { Hono } from 'hono'
import type { FeedbackCategory, FeedbackSubmission, FeedbackTicket, ReportReason } from '@/support/api'
import { done, messageIn, type Call, type ServiceEnv } from '../core/answers'
import { readBody, type Fields } from '../core/body'
import { mine, own } from '../core/owner'
import { HOUR, isoTime } from '../core/time'
import { nextId, now } from '../core/world'
import type { Feedback } from './records'

const CATEGORIES: FeedbackCategory[] = ['usage', 'feature', 'content', 'billing', 'other', 'ai_report']
const REASONS: ReportReason[] = ['sexual', 'violence', 'hate', 'infringement', 'misleading', 'other']
const PAGE = 20

function readSubmission(body: Fields): FeedbackSubmission {
  const optional = (field: string) => (body.has(field) ? body.text(field, { max: 2000 }) : undefined)
  const category = body.choice('category', CATEGORIES)
  return {
    requestId: body.text('requestId', { min: 1, max: 100 }),
    category,
    content: body.text('content', { min: category === 'ai_report' ? 0 : 1, max: 5000 }),
    contact: optional('contact'),
    orderNo: optional('orderNo'),
    templateKey: optional('templateKey'),
    reportSubject: optional('reportSubject'),
    reportSubjectText: optional('reportSubjectText'),
    reportReason: body.has('reportReason') ? body.choice('reportReason', REASONS) : undefined,
    reportMediaUrl: optional('reportMediaUrl'),
    page: body.text('page', { max: 200 }),
    appVersion: body.text('appVersion'),
    platform: body.choice('platform', ['app', 'web']),
    locale: body.text('locale'),
  }
}

export const repliedAt = ({ createdAt }: Feedback): number => createdAt + HOUR

function ticketOf(c: Call, feedback: Feedback): FeedbackTicket {
  const { id, createdAt, submission } = feedback
  const reply = { id, body: messageIn(c, 'feedbackReply'), createdAt: isoTime(repliedAt(feedback)) }
  const isReplied = repliedAt(feedback) <= now(c.get('world'))
  const { category, content, orderNo, reportReason, reportSubject, reportSubjectText } = submission
  return {
    id,
    category,
    content,
    status: 'open',
    replied: isReplied,
    replies: isReplied ? [reply] : [],
    reportReason,
    reportSubject,
    reportSubjectText,
    reportedOrderNo: orderNo,
    createdAt: isoTime(createdAt),
  }
}

export function feedbackRoutes(api: Hono<ServiceEnv>): void {
  api.post('/feedback', async (c) => {
    const world = c.get('world')
    const { feedback } = world.state
    const submission = readSubmission(await readBody(c))
    const known = mine(c, feedback).find((ticket) => ticket.submission.requestId === submission.requestId)
    if (known) return done(c, { id: known.id })
    const ticket = { id: nextId(world), accountId: c.get('account').id, createdAt: now(world), submission }
    feedback.unshift(ticket)
    return done(c, { id: ticket.id })
  })

  api.get('/feedback/mine', (c) => {
    const before = Number(c.req.query('before') ?? Infinity)
    const older = mine(c, c.get('world').state.feedback).filter(({ id }) => id < before)
    return done(c, {
      list: older.slice(0, PAGE).map((ticket) => ticketOf(c, ticket)),
      hasMore: older.length > PAGE,
    })
  })

  api.get('/feedback/mine/:id', (c) =>
    done(c, ticketOf(c, own(c, c.get('world').state.feedback, c.req.param('id')))),
  )
}
