import type { Hono } from 'hono'
import type { FeedbackSubmission, FeedbackTicket, TicketStub } from '@/support/api'
import { done, localeOf, messageIn, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { HOUR, isoTime } from '../core/time'
import { nextId, now } from '../core/world'
import { templatesByKey } from '../templates/byKey'
import { feedbackSubmission, REPORT_PROBLEMS } from './feedbackChecks'
import type { Feedback } from './records'

const PAGE = 20

async function readSubmission(c: Call): Promise<FeedbackSubmission> {
  const body = await readBody(c)
  const reasons = body.raw('category') === 'ai_report' ? REPORT_PROBLEMS : {}
  return body.as<FeedbackSubmission>(feedbackSubmission, reasons)
}

/** What feedback is about may be gone by now. */
function refuseGone(c: Call, { templateKey, reportSubject = '' }: FeedbackSubmission): void {
  const { ads, characters } = c.get('world').state
  const [kind, id] = reportSubject.split(':')
  const reported = kind === 'ad' ? mine(c, ads) : mine(c, characters)
  if (kind && !reported.some((one) => one.id === Number(id))) {
    refuse(400, 'notFound', { reason: 'report_unavailable' })
  }
  if (templateKey && !templatesByKey.has(templateKey)) {
    refuse(400, 'notFound', { reason: 'template_unavailable' })
  }
}

export const repliedAt = ({ createdAt }: Feedback): number => createdAt + HOUR

function ticketOf(c: Call, feedback: Feedback): FeedbackTicket {
  const { id, createdAt, submission, isRemoved = false } = feedback
  const body = feedback.reply ?? messageIn(c, 'feedbackReply')
  const reply = { id, body, createdAt: isoTime(repliedAt(feedback)) }
  const isReplied = repliedAt(feedback) <= now(c.get('world'))
  const { category, content, orderNo, reportReason, reportSubject, reportSubjectText, templateKey } =
    submission
  return {
    id,
    category,
    content,
    status: feedback.isResolved ? 'resolved' : 'open',
    replied: isReplied,
    replies: isReplied && !isRemoved ? [reply] : [],
    deidentified: isRemoved,
    templateName: templatesByKey.get(templateKey ?? '')?.name?.[localeOf(c)],
    reportReason,
    reportSubject,
    reportSubjectText,
    reportedOrderNo: orderNo,
    createdAt: isoTime(createdAt),
  }
}

const stubOf = ({ id, createdAt }: Feedback): TicketStub => ({ id, createdAt: isoTime(createdAt) })

export function feedbackRoutes(api: Hono<ServiceEnv>): void {
  api.post('/feedback', async (c) => {
    const world = c.get('world')
    const { feedback } = world.state
    const submission = await readSubmission(c)
    const known = mine(c, feedback).find((ticket) => ticket.submission.requestId === submission.requestId)
    if (known) return done(c, stubOf(known))
    refuseGone(c, submission)
    const ticket = { id: nextId(world), accountId: c.get('account').id, createdAt: now(world), submission }
    feedback.unshift(ticket)
    return done(c, stubOf(ticket))
  })

  api.get('/feedback/mine', (c) => {
    const { before = Infinity } = readQuery<{ before?: string }>(c, {}, { before: idText })
    const older = mine(c, c.get('world').state.feedback).filter(({ id }) => id < Number(before))
    return done(c, {
      list: older.slice(0, PAGE).map((ticket) => ticketOf(c, ticket)),
      hasMore: older.length > PAGE,
    })
  })

  api.get('/feedback/mine/:id', (c) =>
    done(c, ticketOf(c, own(c, c.get('world').state.feedback, c.req.param('id')))),
  )
}
