import { t } from '@/core/messages/catalog'
import { formatPoints } from './points'
import type { BillingPlan, PointsPrices } from './records'

/** What a plan gives: as it is sold now, or as an order recorded it. */
export type Entitlements = Partial<
  Pick<BillingPlan, 'storeQuota' | 'deviceQuota' | 'imageQuota' | 'videoQuota' | 'monthlyPoints'>
>

export interface BenefitLine {
  label: string
  value: string
}

/** Whether it comes with points, be it none of them. Others have a quota of images and one of video seconds. */
export function givesPoints<T extends Entitlements>(plan: T): plan is T & { monthlyPoints: number } {
  return Number.isFinite(plan.monthlyPoints)
}

/** What a plan gives, line by line. `prices` adds what the points are worth. */
export function benefitLines(
  plan: Entitlements,
  extraDevices = 0,
  prices?: PointsPrices | null,
): BenefitLine[] {
  const { storeQuota: stores = 0, deviceQuota = 0, imageQuota = 0, videoQuota = 0 } = plan
  const scope = {
    label: t('billing.benefitLineScope'),
    value: t('billing.scopeValue', { stores, devices: deviceQuota + extraDevices }),
  }
  if (givesPoints(plan)) return [scope, ...pointsLines(plan.monthlyPoints, prices)]

  const none = t('billing.notIncluded')
  return [
    scope,
    {
      label: t('billing.benefitLineImages'),
      value: imageQuota > 0 ? t('billing.imagesPerMonth', { n: imageQuota }) : none,
    },
    {
      label: t('billing.benefitLineVideo'),
      value: videoQuota > 0 ? t('billing.secondsPerMonth', { n: videoQuota }) : none,
    },
  ]
}

function pointsLines(points: number, prices?: PointsPrices | null): BenefitLine[] {
  const label = t('billing.benefitLinePoints')
  if (points <= 0) return [{ label, value: t('billing.benefitNoPoints') }]

  const lines = [{ label, value: t('billing.pointsPerMonth', { n: formatPoints(points) }) }]
  if (prices) {
    const values = {
      image: formatPoints(prices.image),
      v720: formatPoints(prices.video720p),
      v1080: formatPoints(prices.video1080p),
    }
    lines.push({ label: t('billing.benefitLinePrices'), value: t('billing.pointsPricesValue', values) })
  }
  return lines
}
