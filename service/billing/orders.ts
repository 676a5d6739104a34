import type { Hono } from 'hono'
import type { BillingOrder } from '@/billing/records'
import { done, donePage, without, type ServiceEnv } from '../core/answers'
import { mine, own } from '../core/owner'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import type { Order } from './records'

/** How often the payment provider is asked before it tells anything, and before it tells of the payment. */
const HEARD_AT = 2
const PAID_AT = 3

function shown(order: Order): BillingOrder {
  return {
    ...without(order, 'accountId', 'timesAsked'),
    createdAt: isoTime(order.createdAt),
    paidAt: order.paidAt === undefined ? undefined : isoTime(order.paidAt),
    refundedAt: order.refundedAt === undefined ? undefined : isoTime(order.refundedAt),
  }
}

/** What was ordered begins to count with its payment. */
function pay(world: World, order: Order): void {
  order.paymentStatus = 'paid'
  order.paidAt = now(world)
  const plan = world.state.subscriptions.find(({ accountId }) => accountId === order.accountId)
  if (!plan || !order.entitlements) return
  const { storeQuota = 0, deviceQuota = 0, imageQuota, videoQuota, monthlyPoints } = order.entitlements
  const extraDevices = order.extraDevices ?? 0
  Object.assign(plan, {
    planCode: order.planCode,
    termMonths: order.termMonths,
    storeQuota,
    extraDevices,
    deviceQuota: deviceQuota + extraDevices,
    images: { total: imageQuota, left: imageQuota },
    videoSeconds: { total: videoQuota, left: videoQuota },
    points: monthlyPoints && { monthly: monthlyPoints, used: 0, extra: plan.points?.extra ?? 0 },
  })
}

export function orderRoutes(api: Hono<ServiceEnv>): void {
  api.get('/billing/orders', (c) => donePage(c, mine(c, c.get('world').state.orders), shown))

  api.get('/billing/orders/:id', (c) =>
    done(c, shown(own(c, c.get('world').state.orders, c.req.param('id')))),
  )

  api.post('/billing/orders/:id/sync', (c) => {
    const world = c.get('world')
    const order = own(c, world.state.orders, c.req.param('id'))
    if (order.paymentStatus !== 'pending') return done(c, { order: shown(order), checked: true })
    order.timesAsked++
    if (order.timesAsked >= PAID_AT) pay(world, order)
    return done(c, { order: shown(order), checked: order.timesAsked >= HEARD_AT })
  })
}
