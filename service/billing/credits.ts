import type { PointsPrices } from '@/billing/records'
import type { BillingBlockReason } from '../../src/core/http/errors'
import { generationOf } from '../ads/progress'
import type { Call } from '../core/answers'
import { mine } from '../core/owner'
import { now, type World } from '../core/world'
import type { Subscription } from './records'

export const POINTS_PRICES: PointsPrices = { image: 10, video720p: 20, video1080p: 32 }

/** In points and in quota: the account's plan says which of them counts. */
export interface Cost {
  points: number
  images: number
  videoSeconds: number
}

export function costOf({ images = 0, videoSeconds = 0, isFullHD = false }): Cost {
  const perSecond = isFullHD ? POINTS_PRICES.video1080p : POINTS_PRICES.video720p
  return { points: images * POINTS_PRICES.image + videoSeconds * perSecond, images, videoSeconds }
}

/** What the AI has taken so far. What failed is given back. */
function spentBy(world: World, accountId: number): Cost {
  const { generations, productPhotos } = world.state
  const costs = [...generations, ...productPhotos]
    .filter((one) => one.accountId === accountId && generationOf(world, one).status !== 'failed')
    .flatMap(({ cost }) => cost ?? [])
  const sum = (unit: keyof Cost) => costs.reduce((total, cost) => total + cost[unit], 0)
  return { points: sum('points'), images: sum('images'), videoSeconds: sum('videoSeconds') }
}

/** An account's plan with what is left of it now. Extra points are used last. */
export function planOf(c: Call): Subscription | undefined {
  const world = c.get('world')
  const [plan] = mine(c, world.state.subscriptions)
  if (!plan) return undefined
  const spent = spentBy(world, plan.accountId)
  const { images, videoSeconds, points } = plan
  const used = (points?.used ?? 0) + spent.points
  const taken = points ? { images: 0, videoSeconds: 0 } : spent
  return {
    ...plan,
    images: { ...images, left: images.left - taken.images },
    videoSeconds: { ...videoSeconds, left: videoSeconds.left - taken.videoSeconds },
    points: points && {
      monthly: points.monthly,
      used: Math.min(points.monthly, used),
      extra: points.extra - Math.max(0, used - points.monthly),
    },
  }
}

/** Why the merchant's plan does not allow something. Who runs the service needs none. */
export function planProblem(c: Call, cost: Cost): BillingBlockReason | undefined {
  if (c.get('account').role !== 'member') return undefined
  const plan = planOf(c)
  if (!plan) return 'no_subscription'
  if (plan.endsAt <= now(c.get('world'))) return 'subscription_inactive'
  const { points, images, videoSeconds } = plan
  if (points) return points.monthly - points.used + points.extra < cost.points ? 'quota_exceeded' : undefined
  if (cost.videoSeconds > 0 && videoSeconds.total === 0) return 'unsupported_output'
  return images.left < cost.images || videoSeconds.left < cost.videoSeconds ? 'quota_exceeded' : undefined
}
