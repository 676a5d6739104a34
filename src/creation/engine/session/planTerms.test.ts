import { expect, it } from 'vitest'
import type { BillingSummary } from '@/billing/records'
import { createCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import { planTerms } from './planTerms'

const quota = {
  planCode: 'plus',
  status: 'active',
  termMonths: 1,
  canUseImage: true,
  canUseVideo: true,
  storeQuota: 1,
  deviceQuota: 1,
  storesUsed: 1,
  devicesUsed: 1,
  imageQuotaTotal: 9,
  imageQuotaRemaining: 2,
  videoQuotaTotal: 60,
  videoQuotaRemaining: 10,
} satisfies BillingSummary
const points = (pointsAvailable: number) => ({
  pointsMonthlyTotal: 900,
  pointsMonthlyUsed: 0,
  pointsMonthlyRemaining: 900,
  pointsExtra: 0,
  pointsAvailable,
  pointsPrices: { image: 4, video720p: 5, video1080p: 10 },
})

const film = { outputType: 'video', videoDuration: 15, videoResolution: '1080p' } as const
const threePages = { items: Array.from({ length: 13 }, () => createCreationItem()) }

it.each<[Partial<BillingSummary>, Partial<CreationDraft>, number | null, number | null, string | null]>([
  [{}, { outputCount: 2 }, null, 2, null],
  [{}, { outputCount: 3 }, null, 2, 'quota_exceeded'],
  [{}, { ...film, videoDuration: 10 }, null, 10, null],
  [{}, film, null, 10, 'quota_exceeded'],
  [{ videoQuotaTotal: 0, videoQuotaRemaining: 0 }, film, null, 0, 'unsupported_output'],
  [{ status: 'expired', canUseVideo: false, videoQuotaTotal: 0 }, film, null, 10, 'subscription_inactive'],
  [{ status: 'none', canUseImage: false }, {}, null, 2, 'no_subscription'],
  [points(149), film, 150, 149, 'quota_exceeded'],
  [points(150), film, 150, 150, null],
  [points(12), threePages, 12, 12, null],
  [{ ...points(12), status: 'expired' }, threePages, 12, 12, 'subscription_inactive'],
])('a plan with %j allows %j or says why not', (summary, draft, cost, remaining, blockReason) => {
  const terms = planTerms({ ...quota, ...summary }, { ...createCreationDraft(), ...draft }, false)
  expect([terms.cost?.points ?? null, terms.remaining, terms.blockReason]).toEqual([
    cost,
    remaining,
    blockReason,
  ])
})

it('asks nothing of whoever runs the service', () => {
  const none = { ...quota, status: 'none', canUseImage: false } as const
  expect(planTerms(none, createCreationDraft(), true)).toEqual({
    cost: null,
    remaining: null,
    blockReason: null,
  })
})
