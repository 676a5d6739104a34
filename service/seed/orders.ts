import type { Order, PointsMovement } from '../billing/records'
import { CATALOGUE } from '../billing/catalogue'
import { DAY, isoTime, MINUTE } from '../core/time'

/** The first rules that were written down, and today's. */
const OLDER_RULES = 'refund-20260301'
const RULES = 'refund-20261030'

type Given = Pick<Order, 'planCode' | 'changeType' | 'amountCents' | 'paymentMethod'> &
  Partial<Order> & { daysOld: number }

function orderOf({ daysOld, ...given }: Given, index: number, start: number): Order {
  const createdAt = start - daysOld * DAY - (index % 7) * 47 * MINUTE
  const plan = CATALOGUE.find(({ code }) => code === given.planCode)
  const day = isoTime(createdAt).slice(0, 10).replaceAll('-', '')
  const paymentStatus = given.paymentStatus ?? 'paid'
  return {
    id: 900 - index,
    accountId: 1,
    orderNo: `SV-${day}-${String(417 - index * 13).padStart(4, '0')}`,
    termMonths: 1,
    currency: 'HKD',
    createdAt,
    ...(paymentStatus.endsWith('paid') && { paidAt: createdAt + 3 * MINUTE }),
    entitlements: plan && {
      storeQuota: plan.storeQuota,
      deviceQuota: plan.deviceQuota,
      imageQuota: plan.imageQuota,
      videoQuota: plan.videoQuota,
      monthlyPoints: plan.monthlyPoints,
    },
    refundPolicyVersion: daysOld < 50 ? RULES : daysOld < 290 ? OLDER_RULES : '',
    timesAsked: 0,
    ...given,
    paymentStatus,
  }
}

const normalMonth = { planCode: 'silver', changeType: 'renew', amountCents: 19900 } as const

const meiOrders: Given[] = [
  {
    daysOld: 1,
    planCode: 'diamond',
    termMonths: 12,
    changeType: 'upgrade',
    amountCents: 224000,
    paymentMethod: 'paypal',
    paymentStatus: 'pending',
  },
  {
    daysOld: 6,
    planCode: 'gold',
    termMonths: 12,
    changeType: 'upgrade',
    extraDevices: 2,
    amountCents: 28000,
    paymentMethod: 'paypal',
    paymentStatus: 'cancelled',
  },
  {
    daysOld: 7,
    planCode: 'gold',
    termMonths: 12,
    changeType: 'upgrade',
    extraDevices: 1,
    amountCents: 14000,
    paymentMethod: 'stripe_link',
    paymentStatus: 'failed',
  },
  {
    daysOld: 31,
    planCode: 'gold',
    termMonths: 12,
    changeType: 'renew',
    discountCents: 95760,
    amountCents: 383040,
    paymentMethod: 'bank_transfer',
    refundStatus: 'processing',
  },
  {
    daysOld: 165,
    planCode: 'gold',
    termMonths: 12,
    changeType: 'renew',
    discountCents: 95760,
    amountCents: 383040,
    paymentMethod: 'bank_transfer',
  },
  {
    daysOld: 166,
    planCode: 'gold',
    termMonths: 12,
    changeType: 'renew',
    discountCents: 95760,
    amountCents: 383040,
    paymentMethod: 'bank_transfer',
    refundStatus: 'failed',
  },
  {
    daysOld: 400,
    planCode: 'gold',
    termMonths: 3,
    changeType: 'upgrade',
    discountCents: 11970,
    amountCents: 107730,
    paymentMethod: 'fps',
  },
  { ...normalMonth, daysOld: 421, paymentMethod: 'payme', refundStatus: 'refunded', refundedCents: 19900 },
  ...[421, 452, 482, 513, 544, 574, 605, 635, 666, 697, 725].map((daysOld) => ({
    ...normalMonth,
    daysOld,
    paymentMethod: 'payme',
  })),
  {
    daysOld: 756,
    planCode: 'silver',
    changeType: 'trial_to_paid',
    amountCents: 19900,
    paymentMethod: 'cash',
  },
  {
    daysOld: 757,
    planCode: 'silver',
    changeType: 'subscribe',
    amountCents: 19900,
    paymentMethod: 'mock',
    paymentStatus: 'mock_pending',
  },
  {
    daysOld: 790,
    planCode: 'basic',
    changeType: 'repurchase',
    amountCents: 9900,
    paymentMethod: 'other',
    refundStatus: 'refunded',
  },
  { daysOld: 1100, planCode: 'basic', changeType: 'subscribe', amountCents: 9900, paymentMethod: 'cash' },
]

/** Mei has bought for three years, and her newest order awaits its payment. */
export function seedOrders(start: number): Order[] {
  return meiOrders.map((given, index) => {
    const order = orderOf(given, index, start)
    return order.refundedCents ? { ...order, refundedAt: order.createdAt + 2 * DAY } : order
  })
}

/** How Mei's extra points came to what they are; the newest first. */
export function seedPointsHistory(start: number): PointsMovement[] {
  const moves = [
    { daysOld: 12, kind: 'consume', amount: -50 },
    { daysOld: 26, kind: 'refund', amount: 100 },
    { daysOld: 26, kind: 'consume', amount: -100 },
    { daysOld: 40, kind: 'consume', amount: -260 },
    { daysOld: 44, kind: 'deduct', amount: -40 },
    { daysOld: 52, kind: 'grant', amount: 500 },
  ] as const
  let balance = 150
  return moves.map(({ daysOld, kind, amount }, index) => {
    const balanceAfter = balance
    balance -= amount
    const at = start - daysOld * DAY - index * 4 * MINUTE
    return { id: 60 - index, accountId: 1, kind, amount, balanceAfter, at }
  })
}
