import { expect, it } from 'vitest'
import { orderFeeLines, refundLines } from './orderLines'
import { isFullyRefunded, orderPaymentState, paymentBadge } from './order'
import type { BillingOrder } from '../records'

it.each([
  ['paid', 'paid', 'Paid'],
  ['mock_paid', 'paid', 'Paid'],
  ['mock_cancelled', 'cancelled', 'Cancelled'],
  ['mock_in_review', 'pending', 'mock_in_review'],
  [undefined, 'pending', ''],
])('reads the payment "%s" as %s', (paymentStatus, state, label) => {
  expect([orderPaymentState({ paymentStatus }), paymentBadge({ paymentStatus }).label]).toEqual([
    state,
    label,
  ])
})

const order = (given: Partial<BillingOrder>) => given as BillingOrder

it('lists what was charged, and leaves out what the order does not have', () => {
  const sparse = order({ planCode: 'gold', amountCents: 28000 })
  const lines = {
    ...sparse,
    termMonths: 6,
    extraDevices: 2,
    discountCents: 5000,
    changeType: 'upgrade' as const,
  }
  expect(orderFeeLines(sparse).map(({ value }) => value)).toEqual(['Plus', 'Monthly', 'HK$280'])
  expect(orderFeeLines(lines).map(({ value }) => value)).toEqual([
    ...['Plus', '6 months', 'Upgrade', '+2 devices', '−HK$50', 'HK$280'],
  ])
})

it.each([
  [{ refundStatus: 'refunded', refundedCents: 28000 }, true],
  [{ refundStatus: 'refunded' }, true],
  [{ refundStatus: 'refunded', refundedCents: 9900 }, false],
  [{ refundStatus: 'processing', refundedCents: 28000 }, false],
])('knows whether %o leaves anything in force', (refund, isRefunded) => {
  expect(isFullyRefunded(order({ amountCents: 28000, ...refund }))).toBe(isRefunded)
})

it.each([
  [{}, ['Terms agreed when ordered']],
  [
    { refundPolicyVersion: 'refund-20260230', refundStatus: 'failed' },
    ['refund-20260230', 'Refund not completed — please contact support'],
  ],
  [
    { refundPolicyVersion: 'refund-20261030', refundStatus: 'refunded' },
    ['Version of 10/30/2026', 'Refunded'],
  ],
  [{ refundStatus: 'refunded', refundedCents: 19900 }, ['Terms agreed when ordered', 'Refunded HK$199']],
])('tells of the refund of %o', (given, values) => {
  expect(refundLines(order(given)).map(({ value }) => value)).toEqual(values)
})
