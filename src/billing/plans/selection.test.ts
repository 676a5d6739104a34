import { expect, it } from 'vitest'
import type { BillingPlan, BillingSummary } from '../records'
import {
  NO_SELECTION,
  selectedMonths,
  selectionSince,
  selectPlan,
  selectTerm,
  validSelection,
  wantedSelection,
  type BillingAccount,
} from './selection'

const term = (months: 1 | 3 | 12) => ({
  months,
  ratePercent: 100,
  planCents: 100 * months,
  listCents: 100 * months,
  discountCents: 0,
})
const sold = (code: string, priceCents: number, deviceQuota: number, terms: (1 | 3 | 12)[]) =>
  ({
    code,
    priceCents,
    deviceQuota,
    maxExtraDevices: 5,
    extraDevicePriceCents: 10,
    terms: terms.map(term),
  }) as BillingPlan
const basic = sold('basic', 100, 2, [1, 3])
const gold = sold('gold', 300, 20, [1, 3, 12])
const summary = { planCode: 'gold', status: 'active', termMonths: 12, extraDevices: 2, deviceQuota: 22 }
const account: BillingAccount = { plans: [basic, gold], summary: summary as BillingSummary }
const newcomer = { ...account, summary: { ...summary, status: 'none', planCode: 'none' } as BillingSummary }

it.each([
  [{}, ['gold', '2', 12]],
  [{ plan: 'gold', extra: '4', term: '3' }, ['gold', '4', 3]],
  [{ plan: 'gold', extra: '99', term: '6' }, ['gold', '2', 12]],
  [{ plan: 'gone', extra: '4', term: '3' }, ['gold', '2', 12]],
  [{ plan: 'basic', extra: 1, term: 12 }, ['basic', '1', 1]],
])('an address with %j opens on %j', (wanted, [code, extraText, months]) => {
  const selection = wantedSelection(account, wanted)
  expect([selection.code, selection.extraText, selectedMonths(account, selection)]).toEqual([
    code,
    extraText,
    months,
  ])
})

it('keeps one period for a smaller plan and another for all others', () => {
  const smaller = selectTerm(account, selectPlan(account, validSelection(account, NO_SELECTION), basic), 3)
  expect([smaller.extraText, selectedMonths(account, smaller)]).toEqual(['0', 3])
  const own = selectPlan(account, smaller, gold)
  expect([own.extraText, selectedMonths(account, own)]).toEqual(['2', 12])
})

it('falls back to a month where a plan is not sold for the period, and to a plan that is still sold', () => {
  const yearly = wantedSelection(newcomer, { plan: 'gold', term: 12 })
  expect(selectedMonths(newcomer, yearly)).toBe(12)
  expect(selectedMonths(newcomer, selectPlan(newcomer, yearly, basic))).toBe(1)
  expect(validSelection({ ...newcomer, plans: [basic] }, yearly).code).toBe('basic')
})

it.each([
  ['another plan was paid for', gold, 'basic', { planCode: 'basic', extraDevices: 0 }],
  ['more devices were paid for', gold, 'gold', { extraDevices: 4 }],
  ['something else changed', basic, 'basic', { termMonths: 3 }],
])('begins with the plan that runs when %s meanwhile', (_, chosen, code, change) => {
  const now = { ...account, summary: { ...account.summary, ...change } }
  const selection = selectPlan(account, validSelection(account, NO_SELECTION), chosen)
  const extraText = code === 'gold' ? '4' : '0'
  expect(selectionSince(account, now, selection)).toMatchObject({ code, extraText })
})
