import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import type { Badge, Tone } from '@/ui/tone'
import { formatPoints } from '../points'
import type { BillingUsageRecord, PointsRecord } from '../records'

/** What was made, how much of it, and what it took. */
export function usageText({ outputType, quantity, points = 0 }: BillingUsageRecord): string {
  const made =
    outputType === 'video'
      ? `${t('billing.usageTypeVideo')} ${t('billing.secondsN', { n: quantity })}`
      : `${t('billing.usageTypeImage')} ${t('billing.quantityN', { n: quantity })}`
  return joined(made, points > 0 && t('billing.usagePoints', { n: formatPoints(points) }, points))
}

const USAGE = new Map<string, readonly [Tone, string]>([
  ['consumed', ['neutral', 'billing.usageStatusConsumed']],
  ['pending', ['brand', 'billing.usageStatusPending']],
  ['released', ['success', 'billing.usageStatusReleased']],
])

/** A state that came later than this version is shown as the service calls it. */
export function usageBadge({ status }: BillingUsageRecord): Badge {
  const [tone, text] = USAGE.get(status) ?? ['neutral']
  return { tone, label: text ? t(text) : status }
}

const KINDS = new Map<string, string>([
  ['grant', 'billing.pointsKindGrant'],
  ['deduct', 'billing.pointsKindDeduct'],
  ['consume', 'billing.pointsKindConsume'],
  ['refund', 'billing.pointsKindRefund'],
])

export function movementText({ kind }: PointsRecord): string {
  const text = KINDS.get(kind)
  return text ? t(text) : kind
}

export function signedPoints({ amount }: PointsRecord): string {
  const sign = amount > 0 ? '+' : amount < 0 ? '−' : ''
  return sign + formatPoints(Math.abs(amount))
}
