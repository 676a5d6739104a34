import { isBillingTerm, type TermMonths } from '../periods'
import type { BillingPlan, BillingSummary, BillingTerm } from '../records'
import { divRound } from './divRound'

const isRate = (rate: unknown): rate is number => typeof rate === 'number' && rate > 0 && rate <= 100

/** The period that the account pays by. */
export function summaryTermMonths(summary: BillingSummary | null | undefined): TermMonths {
  const months = Number(summary?.termMonths)
  return isBillingTerm(months) ? months : 1
}

export function planTerms(plan: BillingPlan): readonly BillingTerm[] {
  if (plan.terms?.length) return plan.terms
  const { priceCents } = plan
  return [{ months: 1, ratePercent: 100, planCents: priceCents, listCents: priceCents, discountCents: 0 }]
}

export function planTerm(plan: BillingPlan, months: number): BillingTerm | undefined {
  return planTerms(plan).find((term) => term.months === months)
}

/** The share of the list price that an upgrade is charged at. The plan's own rate counts, even one that is none. */
export function termRatePercent(plan: BillingPlan, months: TermMonths): number {
  if (months === 1) return 100
  const term = planTerm(plan, months)
  const own = months === 3 ? plan.quarterRatePercent : plan.yearRatePercent
  const rate = own ?? (term?.fixed ? undefined : term?.ratePercent)
  return isRate(rate) ? rate : 100
}

/** The price of a whole year where the plan has one of its own, else 0. */
export function fixedYearCents({ fixedYearPriceCents = 0, yearRatePercent }: BillingPlan): number {
  return fixedYearPriceCents > 0 && isRate(yearRatePercent) ? fixedYearPriceCents : 0
}

/** A fixed year reads as a discount when it comes to 10, 20 … 90 percent of the list price; else this is 0. */
export function fixedYearPercent({ fixed, months, listCents, planCents }: BillingTerm): number {
  const isTenth = (planCents * 10) % listCents === 0
  return fixed && months === 12 && planCents < listCents && isTenth ? (planCents * 100) / listCents : 0
}

export function extraDeviceTermCents(plan: BillingPlan, months: number): number {
  const cents = planTerm(plan, months)?.extraDeviceCents
  return cents !== undefined && Number.isFinite(cents) ? cents : (plan.extraDevicePriceCents ?? 0) * months
}

/** What a plan with its extra devices costs for a whole period. */
export function planTermQuote(plan: BillingPlan, months: number, extraDevices = 0) {
  const term = planTerm(plan, months)
  if (!term) return null
  const { planCents, listCents, discountCents } = term
  const unitCents = extraDeviceTermCents(plan, months)
  const extraCents = extraDevices * unitCents
  return {
    months,
    planCents,
    listCents,
    discountCents,
    extraCents,
    unitCents,
    totalCents: planCents + extraCents,
    monthlyCents: divRound(planCents, months),
    fixed: term.fixed === true,
  }
}
