import type { Hono } from 'hono'
import type { BillingUsageRecord, PointsRecord } from '@/billing/records'
import { generationEnd, generationOf } from '../ads/progress'
import type { Generation } from '../ads/records'
import { donePage, type Call, type ServiceEnv } from '../core/answers'
import { mine } from '../core/owner'
import { isoTime } from '../core/time'
import type { World } from '../core/world'
import { costOf, type Cost } from './credits'

const STATUSES = { done: 'consumed', failed: 'released', processing: 'pending', pending: 'pending' } as const

function made(c: Call): Generation[] {
  const { generations, productPhotos } = c.get('world').state
  return [...mine(c, generations), ...mine(c, productPhotos)].sort(
    (a, b) => a.startedAt - b.startedAt || a.id - b.id,
  )
}

/** Those of the seed were paid for before the service kept what they cost. */
function costOfResult({ cost, images, videos }: Generation): Cost {
  const videoSeconds = videos.reduce((sum, { duration }) => sum + duration, 0)
  return cost ?? costOf({ images: images.length, videoSeconds })
}

function usageOf(c: Call, generation: Generation): BillingUsageRecord {
  const { ads, products, subscriptions } = c.get('world').state
  const { images, videoSeconds, points } = costOfResult(generation)
  const paysWithPoints = mine(c, subscriptions).some((plan) => plan.points)
  const subject =
    'productId' in generation
      ? products.find(({ id }) => id === generation.productId)
      : ads.find(({ id }) => id === generation.adId)
  const { status } = generationOf(c.get('world'), generation)
  return {
    id: generation.id,
    outputType: videoSeconds > 0 ? 'video' : 'image',
    quantity: videoSeconds || images,
    ...(paysWithPoints && { points }),
    status: STATUSES[status],
    adTitle: subject?.name,
    createdAt: isoTime(generation.startedAt),
  }
}

/** What was taken at its start, and given back when it failed. */
function takings(world: World, generation: Generation): { at: number; points: number }[] {
  if (!generation.cost) return []
  const { points } = generation.cost
  const end = generationEnd(world, generation)
  const start = { at: generation.startedAt, points }
  return end?.hasFailed ? [start, { at: end.at, points: -points }] : [start]
}

/** The extra points move only once the month's are used up. */
function movements(c: Call): PointsRecord[] {
  const { pointsHistory, subscriptions } = c.get('world').state
  const earlier = mine(c, pointsHistory).map(({ id, kind, amount, balanceAfter, at }) => ({
    id,
    kind,
    amount,
    balanceAfter,
    createdAt: isoTime(at),
  }))
  const plan = mine(c, subscriptions)[0]?.points
  if (!plan) return earlier

  let { used } = plan
  let balance = plan.extra
  const since = made(c)
    .flatMap((generation) => takings(c.get('world'), generation))
    .sort((a, b) => a.at - b.at)
    .flatMap(({ at, points }, index): PointsRecord[] => {
      used += points
      const balanceAfter = plan.extra - Math.max(0, used - plan.monthly)
      const amount = balanceAfter - balance
      balance = balanceAfter
      const kind = amount < 0 ? 'consume' : 'refund'
      return amount ? [{ id: `taken-${index}`, kind, amount, balanceAfter, createdAt: isoTime(at) }] : []
    })
  return [...since.reverse(), ...earlier]
}

export function usageRoutes(api: Hono<ServiceEnv>): void {
  api.get('/billing/usage', (c) => donePage(c, made(c).reverse(), (generation) => usageOf(c, generation)))
  api.get('/billing/points', (c) => donePage(c, movements(c), (movement) => movement))
}
