import { hasPointsSummary, pointsCost, type PointsCost } from '@/billing/points'
import type { BillingSummary } from '@/billing/records'
import type { BillingBlockReason } from '@/core/http/errors'
import type { CreationDraft } from '../draft/creationDraft'
import { expectedImageCount } from '../draft/outputs'

/** What a generation takes of the merchant's plan, and whether the plan allows it. */
export interface PlanTerms {
  /** In points; null for a plan that counts images and seconds. */
  cost: PointsCost | null
  /** Points, images or seconds, as the plan counts; null where nothing is counted. */
  remaining: number | null
  blockReason: BillingBlockReason | null
}

type Output = Pick<CreationDraft, 'outputType' | 'videoDuration' | 'videoResolution'> & { images: number }

function allowance(summary: BillingSummary, output: Output) {
  const { outputType, videoDuration, videoResolution, images } = output
  if (hasPointsSummary(summary)) {
    const resolution = videoResolution || '720p'
    const cost = pointsCost(summary.pointsPrices, { outputType, images, duration: videoDuration, resolution })
    const remaining = summary.pointsAvailable
    return { cost, remaining, isEnough: summary.status === 'active' && remaining >= cost.points }
  }
  if (outputType === 'video') {
    const remaining = summary.videoQuotaRemaining
    return { cost: null, remaining, isEnough: summary.canUseVideo && remaining >= videoDuration }
  }
  const remaining = summary.imageQuotaRemaining
  return { cost: null, remaining, isEnough: summary.canUseImage && remaining >= images }
}

function reasonAgainst(summary: BillingSummary, { outputType }: Output): BillingBlockReason {
  if (summary.status === 'none') return 'no_subscription'
  if (summary.status === 'expired') return 'subscription_inactive'
  const hasNoVideo = !hasPointsSummary(summary) && outputType === 'video' && summary.videoQuotaTotal <= 0
  return hasNoVideo ? 'unsupported_output' : 'quota_exceeded'
}

/** Whoever runs the service needs no plan. */
export function planTerms(summary: BillingSummary, draft: CreationDraft, isAdmin: boolean): PlanTerms {
  const output = { ...draft, images: expectedImageCount(draft) }
  const { cost, remaining, isEnough } = allowance(summary, output)
  if (isAdmin) return { cost, remaining: null, blockReason: null }
  return { cost, remaining, blockReason: isEnough ? null : reasonAgainst(summary, output) }
}
