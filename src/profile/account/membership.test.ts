import { expect, it } from 'vitest'
import type { BillingSummary } from '@/billing/records'
import {
  membershipBenefits,
  membershipDetail,
  membershipHeading,
  membershipMetrics,
  membershipState,
} from './membership'

const quota = {
  planCode: 'silver',
  status: 'active',
  termMonths: 1,
  storeQuota: 1,
  deviceQuota: 5,
  devicesUsed: 3,
  imageQuotaTotal: 30,
  imageQuotaRemaining: 12,
  videoQuotaTotal: 0,
  videoQuotaRemaining: 0,
} as BillingSummary
const points: BillingSummary = {
  ...quota,
  pointsMonthlyTotal: 1200,
  pointsMonthlyUsed: 340,
  pointsMonthlyRemaining: 860,
  pointsExtra: 0,
  pointsAvailable: 860,
  pointsPrices: { image: 10, video720p: 20, video1080p: 32 },
}
const end = '2027-06-30T12:00:00'
const pendingOrder = { id: 7, planCode: 'platinum' }

it.each<[summary: Partial<BillingSummary> | null, failed: boolean, heading: string, detail: string]>([
  [null, false, 'Member benefits', 'Simplify creation and in-store playback'],
  [null, true, 'Subscription pending sync', 'Subscription unavailable. Try again later.'],
  [{ status: 'none', planCode: 'none' }, false, 'Member benefits', "AI generation isn't active yet"],
  [{}, false, 'Normal', 'Monthly'],
  [{ subscriptionEndAt: end }, false, 'Normal', 'Monthly · until 6/30/2027'],
  [{ currentPeriodEnd: end, termMonths: 12 }, false, 'Normal', 'Yearly · until 6/30/2027'],
  [{ status: 'expired' }, false, 'Normal', 'Plan expired · content and playback are kept'],
  [{ planCode: 'later' }, false, 'Member benefits', 'Monthly'],
  [{ pendingOrder }, false, 'Normal', 'platinum · awaiting payment · current plan kept'],
  [{ pendingOrder, status: 'expired' }, false, 'Normal', 'Plan expired · platinum awaiting payment'],
  [{ pendingOrder, status: 'none' }, false, 'Member benefits', 'No plan yet · platinum awaiting payment'],
])('%o, failed %s: "%s", "%s"', (fields, failed, heading, detail) => {
  const summary = fields && { ...quota, ...fields }
  const state = membershipState(summary, failed)
  expect([membershipHeading(state, summary), membershipDetail(state, summary, false)]).toEqual([
    heading,
    detail,
  ])
})

it('says nothing of an order where nothing is sold', () => {
  expect(membershipDetail('active', { ...quota, pendingOrder }, true)).toBe('Monthly')
})

it.each<[summary: BillingSummary | null, values: string[]]>([
  [null, ['—', '— / —']],
  [quota, ['12 / 30', '3 / 5']],
  [{ ...quota, videoQuotaTotal: 60, videoQuotaRemaining: 15 }, ['12 / 30', '15 / 60 s', '3 / 5']],
  [points, ['860', '340 / 1,200', '3 / 5']],
  [{ ...points, pointsMonthlyTotal: 0, pointsExtra: 5 }, ['860', 'None', '5', '3 / 5']],
])('counts what is left', (summary, values) => {
  expect(membershipMetrics(summary).map(({ value }) => value)).toEqual(values)
})

it('lists what the plan gives, in credits or in pictures and seconds', () => {
  const read = (summary: BillingSummary) => membershipBenefits(summary).map(({ spoken }) => spoken)
  expect(read(points)).toEqual([
    'Stores: 1 store',
    'Device slots: 5 devices',
    'Monthly credits: 1,200 credits',
  ])
  expect(read({ ...quota, storeQuota: NaN })).toEqual([
    'Stores: —',
    'Device slots: 5 devices',
    'AI images: 30 / month',
    'AI video: None',
  ])
})
