import { planNameKey } from '@/billing/planTier'
import { formatPoints, hasPointsSummary, type PointsSummary } from '@/billing/points'
import type { BillingSummary } from '@/billing/records'
import { formatDate } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import type { IconName } from '@/ui/icons'

export type MembershipCardState = 'none' | 'active' | 'expired' | 'unavailable' | 'loading'

export function membershipState(summary: BillingSummary | null, hasFailed: boolean): MembershipCardState {
  if (!summary) return hasFailed ? 'unavailable' : 'loading'
  return summary.status === 'none' || summary.status === 'active' ? summary.status : 'expired'
}

export function membershipHeading(state: MembershipCardState, summary: BillingSummary | null): string {
  if (state === 'unavailable') return t('me.subUnavailable')
  const hasPlan = state === 'active' || state === 'expired'
  return t((hasPlan && planNameKey(summary?.planCode)) || 'me.memberBenefits')
}

const CYCLES = new Map<number | undefined, string>([
  [3, 'billing.cycleQuarterly'],
  [12, 'billing.cycleYearly'],
])

export function membershipDetail(
  state: MembershipCardState,
  summary: BillingSummary | null,
  isPurchaseHidden: boolean,
): string {
  const { pendingOrder } = summary ?? {}
  if (pendingOrder?.id && !isPurchaseHidden) {
    const name = planNameKey(pendingOrder.planCode)
    return t(`billing.bannerPending_${state}`, { plan: name ? t(name) : pendingOrder.planCode })
  }
  switch (state) {
    case 'unavailable':
      return t('me.subUnavailableDetail')
    case 'none':
      return t(isPurchaseHidden ? 'iosApp.subNoneDetail' : 'me.subNoneDetail')
    case 'expired':
      return t('me.subExpiredDetail')
    case 'loading':
      return t('me.subPitch')
    case 'active': {
      const date = formatDate(summary?.subscriptionEndAt || summary?.currentPeriodEnd)
      if (!date) return t('me.subMonthly')
      const cycle = CYCLES.get(summary?.termMonths)
      return cycle ? t('billing.bannerActive', { cycle: t(cycle), date }) : t('me.subActiveDetail', { date })
    }
  }
}

/** What the plan gives, or what is left of it. */
export interface MembershipFact {
  key: string
  label: string
  value: string
  /** What a screen reader says in place of both. */
  spoken: string
}

export interface MembershipMetric extends MembershipFact {
  icon: IconName
}

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)
const numberText = (value: unknown) => (isNumber(value) ? String(value) : '—')
const spokenFact = (label: string, value: string) => t('me.subMetricA11y', { label, value })

export function membershipBenefits(summary: BillingSummary): MembershipFact[] {
  function benefit(
    key: string,
    label: string,
    amount: unknown,
    valueKey: string,
    n = amount,
  ): MembershipFact {
    let value = '—'
    if (isNumber(amount)) value = amount > 0 ? t(valueKey, { n }, amount) : t('me.subNotIncluded')
    return { key, label, value, spoken: spokenFact(label, value) }
  }
  const { storeQuota, deviceQuota, imageQuotaTotal, videoQuotaTotal, pointsMonthlyTotal: points } = summary
  return [
    benefit('stores', t('me.benefitStores'), storeQuota, 'me.benefitStoresValue'),
    benefit('devices', t('me.benefitDevices'), deviceQuota, 'me.benefitDevicesValue'),
    ...(hasPointsSummary(summary)
      ? [benefit('points', t('me.benefitPoints'), points, 'me.benefitPointsValue', formatPoints(points))]
      : [
          benefit('images', t('me.benefitImages'), imageQuotaTotal, 'me.benefitImagesValue'),
          benefit('video', t('me.benefitVideo'), videoQuotaTotal, 'me.benefitVideoValue'),
        ]),
  ]
}

/** What is left of the period: two to four numbers. */
export function membershipMetrics(summary: BillingSummary | null): MembershipMetric[] {
  return [
    ...(hasPointsSummary(summary) ? pointsMetrics(summary) : quotaMetrics(summary)),
    devicesMetric(summary),
  ]
}

function pointsMetrics(summary: PointsSummary): MembershipMetric[] {
  const available = formatPoints(summary.pointsAvailable)
  const used = formatPoints(summary.pointsMonthlyUsed)
  const total = formatPoints(summary.pointsMonthlyTotal)
  const extra = formatPoints(summary.pointsExtra)
  const hasMonthly = summary.pointsMonthlyTotal > 0
  const usedLabel = t('me.subPointsMonthly')
  const none = t('me.subNotIncluded')
  const metrics: MembershipMetric[] = [
    {
      key: 'points',
      icon: 'sparkle',
      label: t('me.subPointsAvailable'),
      value: available,
      spoken: t('me.subPointsAvailableA11y', { n: available }),
    },
    {
      key: 'monthly',
      icon: 'history',
      label: usedLabel,
      value: hasMonthly ? `${used} / ${total}` : none,
      spoken: hasMonthly ? t('me.subPointsMonthlyA11y', { n: used, total }) : spokenFact(usedLabel, none),
    },
  ]
  if (summary.pointsExtra > 0) {
    const spoken = t('me.subPointsExtraA11y', { n: extra })
    metrics.push({ key: 'extra', icon: 'wallet', label: t('me.subPointsExtra'), value: extra, spoken })
  }
  return metrics
}

function quotaMetrics(summary: BillingSummary | null): MembershipMetric[] {
  const { imageQuotaTotal: images = 0, imageQuotaRemaining: imagesLeft } = summary ?? {}
  const { videoQuotaTotal: seconds = 0, videoQuotaRemaining: secondsLeft } = summary ?? {}

  const imagesLabel = t('me.subImages')
  let imagesValue = '—'
  if (summary) imagesValue = images > 0 ? `${numberText(imagesLeft)} / ${images}` : t('me.subNotIncluded')
  const metrics: MembershipMetric[] = [
    {
      key: 'images',
      icon: 'image',
      label: imagesLabel,
      value: imagesValue,
      spoken:
        images > 0 && isNumber(imagesLeft)
          ? t('me.subImagesA11y', { n: imagesLeft, total: images })
          : spokenFact(imagesLabel, imagesValue),
    },
  ]
  if (seconds > 0) {
    const label = t('me.subVideo')
    const value = t('me.subSeconds', { used: numberText(secondsLeft), total: seconds })
    const spoken = isNumber(secondsLeft)
      ? t('me.subVideoA11y', { n: secondsLeft, total: seconds })
      : spokenFact(label, value)
    metrics.push({ key: 'video', icon: 'video', label, value, spoken })
  }
  return metrics
}

function devicesMetric(summary: BillingSummary | null): MembershipMetric {
  const { devicesUsed: n, deviceQuota: total } = summary ?? {}
  const label = t('me.subDevices')
  const value = `${numberText(n)} / ${numberText(total)}`
  const spoken =
    isNumber(n) && isNumber(total) ? t('me.subDevicesA11y', { n, total }) : spokenFact(label, value)
  return { key: 'devices', icon: 'monitor', label, value, spoken }
}
