import { t } from '@/core/messages/catalog'
import type { Badge, Tone } from '@/ui/tone'
import { formatCents } from '../money'
import type { BillingOrder } from '../records'
import { refundStatusOf } from '../refunds'

const PAYMENTS = {
  paid: ['success', 'billing.orderStatusPaid'],
  pending: ['warning', 'billing.orderStatusPending'],
  failed: ['danger', 'billing.orderStatusFailed'],
  cancelled: ['neutral', 'billing.orderStatusCancelled'],
} as const satisfies Record<string, readonly [Tone, string]>
export type PaymentState = keyof typeof PAYMENTS

function isKnown(status: string): status is PaymentState {
  return Object.hasOwn(PAYMENTS, status)
}

/** A payment that nobody can tell about may still come. */
export function orderPaymentState({ paymentStatus }: Partial<BillingOrder>): PaymentState {
  const status = (paymentStatus ?? '').replace(/^mock_/, '')
  return isKnown(status) ? status : 'pending'
}

/** Nothing that it bought is in force any longer. A refund without an amount is one of all. */
export function isFullyRefunded(order: BillingOrder): boolean {
  return refundStatusOf(order) === 'refunded' && (order.refundedCents || Infinity) >= order.amountCents
}

/** A state that came later than this version is shown as the service calls it. */
export function paymentBadge(order: Partial<BillingOrder>): Badge {
  const state = orderPaymentState(order)
  const [tone, text] = PAYMENTS[state]
  const isUnheardOf = state === 'pending' && !/^(mock_)?pending$/.test(order.paymentStatus ?? '')
  return isUnheardOf ? { tone: 'neutral', label: order.paymentStatus ?? '' } : { tone, label: t(text) }
}

const REFUNDS = {
  processing: ['warning', 'billing.refundTagProcessing'],
  refunded: ['neutral', 'billing.refundTagRefunded'],
  failed: ['danger', 'billing.refundTagFailed'],
} as const satisfies Record<string, readonly [Tone, string]>

export function refundBadge(order: Partial<BillingOrder>): Badge | null {
  const status = refundStatusOf(order)
  if (!status) return null
  const [tone, text] = REFUNDS[status]
  return { tone, label: t(text) }
}

const CHANGES = new Map<unknown, string>([
  ['subscribe', 'billing.changeSubscribe'],
  ['trial_to_paid', 'billing.changeTrialToPaid'],
  ['repurchase', 'billing.changeRepurchase'],
  ['upgrade', 'billing.changeUpgrade'],
  ['renew', 'billing.changeRenew'],
])

/** What the order does to the plan; empty for what came later than this version. */
export function changeText({ changeType }: Partial<BillingOrder>): string {
  const text = CHANGES.get(changeType)
  return text ? t(text) : ''
}

export function extraDevicesText({ extraDevices }: Partial<BillingOrder>): string {
  return extraDevices ? t('billing.historyExtra', { n: extraDevices }, extraDevices) : ''
}

export function orderAmount(cents: unknown, { currency }: Partial<BillingOrder>): string {
  return typeof cents === 'number' && Number.isFinite(cents) ? formatCents(cents, currency).text : '—'
}
