import { formatDate, formatDateTime } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import type { Line } from '@/ui/UiLines.vue'
import { paymentMethodKey } from '../paymentMethod'
import { cycleText } from '../periods'
import { planDisplayName } from '../planTier'
import type { BillingOrder } from '../records'
import { refundPolicyDate, refundStatusOf } from '../refunds'
import { changeText, extraDevicesText, orderAmount } from './order'

export function orderInfoLines(order: BillingOrder): Line[] {
  const { orderNo, createdAt, paidAt, paymentMethod } = order
  const lines = [
    { label: t('billing.lineOrderNo'), value: orderNo || '—', ltr: true },
    { label: t('billing.lineCreatedAt'), value: formatDateTime(createdAt) || '—' },
    { label: t('billing.payMethods'), value: t(paymentMethodKey(paymentMethod)) },
  ]
  return paidAt ? [...lines, { label: t('billing.linePaidAt'), value: formatDateTime(paidAt) }] : lines
}

export function orderFeeLines(order: BillingOrder): Line[] {
  const { planCode, termMonths, extraDevices = 0, discountCents, amountCents } = order
  const discount = discountCents
    ? t('billing.lineDiscountValue', { price: orderAmount(discountCents, order) })
    : ''
  const lines = [
    { label: t('billing.linePlan'), value: planDisplayName(planCode) },
    // Older orders without a period were paid by the month.
    { label: t('billing.payCycle'), value: cycleText(termMonths || 1) },
    { label: t('billing.lineAction'), value: changeText(order) },
    {
      label: t('billing.lineExtra', { n: extraDevices }, extraDevices),
      value: extraDevicesText(order),
    },
    { label: t('billing.lineTermDiscount'), value: discount, ltr: true },
    {
      label: t('billing.lineOrderAmount'),
      value: orderAmount(amountCents, order),
      total: true,
      ltr: true,
    },
  ]
  return lines.filter(({ value }) => value)
}

export function policyVersionText(version: string | undefined): string {
  if (!version) return t('billing.refundVersionLegacy')
  const date = refundPolicyDate(version)
  return date ? t('billing.refundVersionLabel', { date: formatDate(date) }) : version
}

function refundText(order: BillingOrder): string {
  const { refundedCents } = order
  switch (refundStatusOf(order)) {
    case 'processing':
      return t('billing.refundProcessing')
    case 'failed':
      return t('billing.refundFailed')
    case 'refunded':
      return refundedCents && refundedCents > 0
        ? t('billing.refundRefunded', { amount: orderAmount(refundedCents, order) })
        : t('billing.refundTagRefunded')
    default:
      return ''
  }
}

export function refundLines(order: BillingOrder): Line[] {
  const isRefunded = refundStatusOf(order) === 'refunded'
  const lines = [
    { label: t('billing.lineRefundPolicy'), value: policyVersionText(order.refundPolicyVersion) },
    { label: t('billing.lineRefundStatus'), value: refundText(order) },
    { label: t('billing.lineRefundedAt'), value: isRefunded ? formatDateTime(order.refundedAt) : '' },
  ]
  return lines.filter(({ value }) => value)
}
