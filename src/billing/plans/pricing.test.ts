import { expect, it } from 'vitest'
import { formatCents } from '../money'
import type { BillingPlan, BillingSummary } from '../records'
import { defaultExtraDevices, extraDeviceLimit, initialExtraDevices, planAction } from './planAction'
import { capacityCheck, isLowQuota } from './quotas'
import { quotePlan, remainingMonths } from './quotePlan'
import { firstChoice, recommendedPlan, sellablePlans } from './sellablePlans'
import { fixedYearPercent, planTermQuote, termRatePercent } from './terms'

const sold = (
  code: string,
  priceCents: number,
  sortOrder: number,
  rest: Partial<BillingPlan>,
): BillingPlan => ({
  code,
  name: code,
  currency: 'HKD',
  priceCents,
  sortOrder,
  storeQuota: 1,
  deviceQuota: 1,
  imageQuota: 0,
  videoQuota: 0,
  ...rest,
})
const basic = sold('basic', 9900, 1, { deviceQuota: 1, extraDevicePriceCents: 3000, maxExtraDevices: 2 })
const silver = sold('silver', 19900, 2, { deviceQuota: 3, extraDevicePriceCents: 3000, maxExtraDevices: 3 })
const gold = sold('gold', 39900, 3, {
  deviceQuota: 5,
  extraDevicePriceCents: 2500,
  maxExtraDevices: 5,
  terms: [
    { months: 1, ratePercent: 100, planCents: 39900, listCents: 39900, discountCents: 0 },
    { months: 3, ratePercent: 90, planCents: 107730, listCents: 119700, discountCents: 11970 },
    {
      months: 12,
      ratePercent: 80,
      planCents: 383040,
      listCents: 478800,
      discountCents: 95760,
      extraDeviceCents: 24000,
      fixed: true,
    },
  ],
})
const diamond = sold('diamond', 79900, 4, {
  deviceQuota: 10,
  extraDevicePriceCents: 2000,
  maxExtraDevices: 10,
})
const plans = [diamond, basic, gold, silver]

const time = (hongKong: string) => Date.parse(`${hongKong}:00+08:00`)
const onSilver = {
  planCode: 'silver',
  status: 'active',
  termMonths: 1,
  extraDevices: 1,
  deviceQuota: 4,
  subscriptionEndAt: '2026-03-15T12:00:00+08:00',
} as BillingSummary
const january = time('2026-01-20T09:00')

it.each([
  [12345, 'HKD', 'HK$123.45'],
  [100, undefined, 'HK$1'],
  [150, '', 'HK$1.50'],
  [120000, 'USD', 'US$1,200'],
  [9900, 'EUR', 'EUR 99'],
  [-500, 'CNY', '¥0'],
])('writes %i cents of %s as %s', (cents, currency, text) => {
  expect(formatCents(cents, currency).text).toBe(text)
})

it('sells what is on sale, in its order, and suggests what suits', () => {
  const others = [
    sold('free_trial', 100, 0, {}),
    sold('old', 5000, 0, { active: false }),
    sold('gift', 0, 0, {}),
  ]
  expect(sellablePlans([...others, ...plans])).toEqual([basic, silver, gold, diamond])
  expect([recommendedPlan(plans, null), recommendedPlan(plans, onSilver), recommendedPlan([], null)]).toEqual(
    ['silver', 'diamond', ''],
  )
  const first = (summary: Partial<BillingSummary>) => firstChoice(plans, { ...onSilver, ...summary })?.code
  expect([first({}), first({ planCode: 'old' }), first({ planCode: 'diamond' })]).toEqual([
    'silver',
    'gold',
    'diamond',
  ])
})

it.each([
  ['itself', silver, undefined, 'renew', 1, 1],
  ['itself with more devices', silver, 3, 'upgrade', 1, 1],
  ['itself with fewer', silver, 0, 'downgrade', 1, 1],
  ['a cheaper one', basic, undefined, 'downgrade', 2, 0],
  ['a larger one', gold, undefined, 'upgrade', 0, 0],
  [
    'a dearer one for fewer devices',
    { ...gold, deviceQuota: 2, maxExtraDevices: 1 },
    undefined,
    'downgrade',
    1,
    0,
  ],
])('from one plan to %s', (_, plan, extra, action, standard, proposed) => {
  expect(planAction(plan, onSilver, plans, extra)).toBe(action)
  expect(defaultExtraDevices(plan, onSilver)).toBe(standard)
  expect(initialExtraDevices(plan, onSilver, plans)).toBe(proposed)
  expect(planAction(plan, { ...onSilver, status: 'expired' }, plans, extra)).toBe('buy')
  expect(planAction(plan, { ...onSilver, planCode: 'free_trial' }, plans, extra)).toBe('buy')
})

it('lets a merchant keep more extra devices than are sold today', () => {
  const held = { ...onSilver, extraDevices: 6 }
  expect([extraDeviceLimit(silver, held), extraDeviceLimit(gold, held)]).toEqual([6, 5])
})

it('prices a whole period with its extra devices', () => {
  expect(planTermQuote(gold, 3, 2)).toMatchObject({ unitCents: 7500, extraCents: 15000, totalCents: 122730 })
  expect(planTermQuote(gold, 12, 2)).toMatchObject({ totalCents: 431040, monthlyCents: 31920, fixed: true })
  expect(planTermQuote(silver, 3)).toBeNull()
  const [, , year] = gold.terms ?? []
  if (!year) throw new Error('no year')
  expect([383040, 406980, 478800].map((planCents) => fixedYearPercent({ ...year, planCents }))).toEqual([
    80, 0, 0,
  ])
})

it.each([
  [{}, 3, 90],
  [{ quarterRatePercent: 0 }, 3, 100],
  [{ quarterRatePercent: 85 }, 3, 85],
  [{}, 12, 100],
  [{ yearRatePercent: 80 }, 12, 80],
] as const)('charges an upgrade with %j over %i months at %i percent', (rates, months, percent) => {
  expect(termRatePercent({ ...gold, ...rates }, months)).toBe(percent)
})

const yearly = {
  ...onSilver,
  termMonths: 12,
  extraDevices: 0,
  subscriptionEndAt: '2026-06-15T12:00:00+08:00',
}
const fixedYear = { ...gold, fixedYearPriceCents: 199000, yearRatePercent: 85 }

it.each<[string, BillingPlan, BillingSummary | null, number, number, string, number]>([
  ['an upgrade for the two months left, less the device held', gold, onSilver, 0, 12, 'upgrade', 34000],
  ['two more devices for the same time', silver, onSilver, 3, 1, 'upgrade', 12000],
  ['an upgrade by the price of a year', fixedYear, { ...yearly, planCode: 'basic' }, 0, 1, 'upgrade', 40842],
  [
    'an upgrade after an end that has passed',
    gold,
    { ...onSilver, subscriptionEndAt: '' },
    0,
    1,
    'upgrade',
    17000,
  ],
  [
    'an upgrade from a plan that is no longer known',
    gold,
    { ...onSilver, planCode: 'old' },
    0,
    1,
    'upgrade',
    79800,
  ],
  ['a renewal', silver, onSilver, 1, 3, 'renew', 68700],
  ['a smaller plan, as a new purchase', basic, onSilver, 0, 1, 'buy', 9900],
  ['a first plan', gold, null, 2, 3, 'buy', 122730],
])('quotes %s', (_, plan, summary, extra, months, action, cents) => {
  expect(quotePlan(plan, summary, plans, extra, months, january)).toEqual({ action, cents })
})

it.each([
  ['2026-01-31T10:00', '2026-02-28T10:00', 1],
  ['2026-01-31T10:00', '2026-03-01T00:00', 2],
  ['2026-01-31T10:00', '2026-03-31T10:00', 2],
  ['2026-01-20T09:00', '2226-01-20T09:00', 1200],
])('counts the months from %s to %s', (from, end, months) => {
  expect(remainingMonths(time(from), time(end))).toBe(months)
})

it('tells what runs low, and what is over the limits', () => {
  const low = [
    [3, 30],
    [4, 30],
    [1, 5],
    [0, 0],
    [undefined, 5],
  ].map(([left, total]) => isLowQuota(left, total))
  expect(low).toEqual([true, false, true, false, false])
  const used = { ...onSilver, storesUsed: 2, storeQuota: 1, devicesUsed: 4 }
  expect(capacityCheck(used)).toMatchObject({ storeGap: 1, deviceGap: 0, ok: false })
  expect(capacityCheck({ ...onSilver, storesUsed: '2' as unknown as number })).toBeNull()
})
