import { expect, it } from 'vitest'
import { takePendingPayment } from './pendingPayment'
import { formatPoints, hasPointsSummary, pointsCost } from './points'
import { readPlan, type BillingSummary } from './records'
import { isOrderNumber, refundPolicyDate } from './refunds'

const prices = { image: 10, video720p: 7, video1080p: 12 }

it.each([
  [{ outputType: 'video', duration: 16.4, resolution: '1080p' }, 'video_1080p', 15, 180],
  [{ outputType: 'video', resolution: '4k' }, 'video_720p', 5, 35],
  [{ outputType: 'video', duration: 3 }, 'video_720p', 4, 28],
  [{ outputType: 'video', duration: '8' }, 'video_720p', 8, 56],
  [{ images: '3' }, 'image', 3, 30],
  [{ images: 2.7 }, 'image', 2, 20],
  [{ images: -3 }, 'image', 1, 10],
])('%j is charged as %s × %i', (output, priceCode, quantity, points) => {
  expect(pointsCost(prices, output)).toEqual({ priceCode, quantity, points })
})

it('takes an account for one with points only when balances and prices are whole', () => {
  const summary = {
    pointsMonthlyTotal: 100,
    pointsMonthlyUsed: 0,
    pointsMonthlyRemaining: 100,
    pointsExtra: 0,
    pointsAvailable: 100,
    pointsPrices: prices,
  } as BillingSummary
  expect(hasPointsSummary(summary)).toBe(true)
  expect(hasPointsSummary({ ...summary, pointsExtra: undefined })).toBe(false)
  expect(hasPointsSummary({ ...summary, pointsPrices: { ...prices, video720p: 0 } })).toBe(false)
  expect(hasPointsSummary(null)).toBe(false)
  expect([1234567, 2.5, '5', Infinity].map(formatPoints)).toEqual(['1,234,567', '3', '—', '—'])
})

it('reads the day of refund rules, and knows an order number', () => {
  expect(refundPolicyDate('refund-20261030')).toEqual(new Date(2026, 9, 30))
  for (const version of ['refund-20260230', 'refund-2026103', 'Refund-20261030', '', undefined]) {
    expect(refundPolicyDate(version)).toBeNull()
  }
  expect(['SV-2026-1', 'a'.repeat(64), 'a'.repeat(65), 'SV 1', '', 7].map(isOrderNumber)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ])
})

it.each([
  [{ uid: 9, plan: { code: 'gold' }, extra: 2, term: 12 }, 'gold'],
  [{ uid: '9', plan: { code: 'gold' } }, undefined],
  [{ uid: 9, plan: {} }, undefined],
])('hands a chosen plan over once, to its own user: %j', (stored, planCode) => {
  sessionStorage.setItem('billing:pendingPayment', JSON.stringify(stored))
  expect(takePendingPayment(9)?.planCode).toBe(planCode)
  expect(sessionStorage).toHaveLength(0)
})

it('reads prices that came as texts, and sells no period without one', () => {
  const plan = { code: '2027', priceCents: '39900', maxExtraDevices: null, active: false }
  const terms = [{ months: '3', planCents: '107730', fixed: null }, { months: 12, planCents: null }, null]
  expect(readPlan({ ...plan, terms })).toEqual({
    code: '2027',
    priceCents: 39900,
    active: false,
    terms: [{ months: 3, planCents: 107730 }],
  })
})
