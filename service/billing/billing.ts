import type { Hono } from 'hono'
import type { BillingPromo, BillingSummary } from '@/billing/records'
import { done, type Call, type ServiceEnv } from '../core/answers'
import { mine } from '../core/owner'
import { isoTime } from '../core/time'
import { now } from '../core/world'
import { CATALOGUE } from './catalogue'
import { planOf, POINTS_PRICES } from './credits'

function summaryOf(c: Call): BillingSummary {
  const world = c.get('world')
  const { stores, displays, orders } = world.state
  const awaiting = mine(c, orders).find(({ paymentStatus }) => paymentStatus === 'pending')
  const plan = planOf(c)
  const isActive = plan !== undefined && plan.endsAt > now(world)
  const { monthly, used, extra } = plan?.points ?? { monthly: 0, used: 0, extra: 0 }
  return {
    planCode: plan?.planCode ?? 'none',
    status: isActive ? 'active' : plan ? 'expired' : 'none',
    termMonths: plan?.termMonths ?? 1,
    subscriptionEndAt: plan && isoTime(plan.endsAt),
    // Without a plan there is room for a first try.
    storeQuota: plan?.storeQuota ?? 1,
    deviceQuota: plan?.deviceQuota ?? 1,
    storesUsed: mine(c, stores).length,
    devicesUsed: mine(c, displays).length,
    extraDevices: plan?.extraDevices ?? 0,
    nextPlanCode: plan?.nextPlanCode,
    pendingOrder: awaiting && { id: awaiting.id, planCode: awaiting.planCode },
    imageQuotaTotal: plan?.images.total ?? 0,
    imageQuotaRemaining: plan?.images.left ?? 0,
    videoQuotaTotal: plan?.videoSeconds.total ?? 0,
    videoQuotaRemaining: plan?.videoSeconds.left ?? 0,
    canUseImage: isActive,
    canUseVideo: isActive,
    ...(plan?.points && {
      pointsMonthlyTotal: monthly,
      pointsMonthlyUsed: used,
      pointsMonthlyRemaining: monthly - used,
      pointsExtra: extra,
      pointsAvailable: isActive ? monthly - used + extra : extra,
      pointsPrices: POINTS_PRICES,
    }),
  }
}

export function billingRoutes(api: Hono<ServiceEnv>): void {
  api.get('/billing/summary', (c) => done(c, summaryOf(c)))

  api.get('/billing/plans', (c) => done(c, CATALOGUE))

  api.get('/billing/promo', (c) => {
    const isDeclined = c.get('world').state.promotionDeclinedBy.includes(c.get('account').id)
    return done(c, { show: summaryOf(c).status !== 'active' && !isDeclined } satisfies BillingPromo)
  })

  api.post('/billing/promo/dismiss', (c) => {
    c.get('world').state.promotionDeclinedBy.push(c.get('account').id)
    return done(c)
  })
}
