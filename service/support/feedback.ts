import type { Hono } from 'hono'
import { done, own, readBody, type ServiceEnv } from '../core/answers'
import type { Feedback } from './records'
import { nextId, now } from '../core/world'

const CATEGORIES = ['usage', 'feature', 'content', 'billing', 'other', 'ai_report'] as const
const REASONS = ['sexual', 'violence', 'hate', 'infringement', 'misleading', 'other'] as const
const OPTIONAL = [
  'contact',
  'orderNo',
  'templateKey',
  'reportSubject',
  'reportSubjectText',
  'reportMediaUrl',
  'page',
  'appVersion',
  'platform',
  'locale',
]
const PAGE = 20

const ticketOf = ({ id, createdAt, fields }: Feedback) => ({
  id,
  createdAt: new Date(createdAt).toISOString(),
  ...fields,
})

export function feedbackRoutes(api: Hono<ServiceEnv>): void {
  api.post('/feedback', async (c) => {
    const world = c.get('world')
    const { feedback } = world.state
    const accountId = c.get('account').id
    const body = await readBody(c)
    const requestId = body.text('requestId', { min: 1, max: 100 })
    const known = feedback.find((ticket) => ticket.accountId === accountId && ticket.requestId === requestId)
    if (known) return done(c, { id: known.id })

    const category = body.choice('category', CATEGORIES)
    const fields: Feedback['fields'] = {
      category,
      content: body.text('content', { min: category === 'ai_report' ? 0 : 1, max: 5000 }),
    }
    if (body.has('reportReason')) fields.reportReason = body.choice('reportReason', REASONS)
    for (const name of OPTIONAL) if (body.has(name)) fields[name] = body.text(name, { max: 2000 })
    const ticket = { id: nextId(world), accountId, requestId, createdAt: now(world), fields }
    feedback.unshift(ticket)
    return done(c, { id: ticket.id })
  })

  api.get('/feedback/mine', (c) => {
    const before = Number(c.req.query('before') ?? Infinity)
    const older = c
      .get('world')
      .state.feedback.filter(({ accountId, id }) => accountId === c.get('account').id && id < before)
    return done(c, { list: older.slice(0, PAGE).map(ticketOf), hasMore: older.length > PAGE })
  })

  api.get('/feedback/mine/:id', (c) =>
    done(c, ticketOf(own(c, c.get('world').state.feedback, c.req.param('id')))),
  )
}
