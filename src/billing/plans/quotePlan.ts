import type { TermMonths } from '../periods'
import type { BillingPlan, BillingSummary } from '../records'
import { divRound } from './divRound'
import {
  currentExtraDevices,
  defaultExtraDevices,
  isDowngrade,
  planAction,
  planMonthlyCents,
  type PlanAction,
} from './planAction'
import { fixedYearCents, planTermQuote, summaryTermMonths, termRatePercent } from './terms'

const MOST_MONTHS = 1200
/** Plans run by the calendar of Hong Kong, wherever the phone is. */
const AHEAD_OF_UTC = 8 * 3_600_000

function addMonths(time: number, months: number): number {
  const date = new Date(time + AHEAD_OF_UTC)
  const day = date.getUTCDate()
  date.setUTCMonth(date.getUTCMonth() + months, 1)
  const lastDay = new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1, 0)).getUTCDate()
  date.setUTCDate(Math.min(day, lastDay))
  return date.getTime() - AHEAD_OF_UTC
}

/** A month that has begun counts as a whole one. */
export function remainingMonths(from: number, end: number): number {
  let months = 1
  while (months < MOST_MONTHS && addMonths(from, months) < end) months++
  return months
}

/** When the plan ends, as the service tells it. */
export function subscriptionEnd(summary: BillingSummary | null | undefined): string | undefined {
  return summary?.subscriptionEndAt || summary?.currentPeriodEnd
}

/** The months that an upgrade is charged for. */
export function monthsLeft(summary: BillingSummary | null | undefined, now = Date.now()): number {
  const end = Date.parse(subscriptionEnd(summary) ?? '')
  return end > now ? remainingMonths(now, end) : 1
}

interface Holding {
  plan: BillingPlan | undefined
  extraDevices: number
}

/** The rest of the period at the price of what is chosen, less the same at the price of what runs. */
function upgradeDiff(
  current: Holding,
  next: Holding & { plan: BillingPlan },
  term: TermMonths,
  months: number,
): number {
  const rate = termRatePercent(next.plan, term)
  const fixedYears = [current, next].map(({ plan }) => (plan ? fixedYearCents(plan) : 0))
  const [currentPrice, nextPrice] = [current.plan?.priceCents ?? 0, next.plan.priceCents]
  const devicesCents = ({ plan, extraDevices }: Holding) => extraDevices * (plan?.extraDevicePriceCents ?? 0)

  let planDiff = divRound((nextPrice - currentPrice) * months * rate, 100)
  if (term === 12 && fixedYears.some((cents) => cents > 0)) {
    // In hundredths of a cent, so that nothing is rounded twice.
    const [currentYear = 0, nextYear = 0] = [currentPrice, nextPrice].map(
      (price, index) => (fixedYears[index] ?? 0) * 100 || price * 12 * rate,
    )
    planDiff = divRound(months * (nextYear - currentYear), 1200)
  }
  const deviceRate = next.plan.extraDeviceTermDiscount ? rate : 100
  return planDiff + divRound((devicesCents(next) - devicesCents(current)) * months * deviceRate, 100)
}

export interface PlanQuote {
  action: PlanAction
  cents: number
}

/** What a choice costs today: the difference for an upgrade, else the whole period. */
export function quotePlan(
  plan: BillingPlan,
  summary: BillingSummary | null | undefined,
  plans: readonly BillingPlan[],
  extraDevices?: number,
  months = 1,
  now = Date.now(),
): PlanQuote {
  // A smaller plan only begins when the one that runs has ended, as a new purchase.
  const running = isDowngrade(plan, summary, plans) ? null : summary
  const count = extraDevices ?? defaultExtraDevices(plan, running)
  const action = planAction(plan, running, plans, count)
  if (action !== 'upgrade') {
    const cents = planTermQuote(plan, months, count)?.totalCents ?? planMonthlyCents(plan, count) * months
    return { action, cents }
  }
  const current = {
    plan: plans.find(({ code }) => code === running?.planCode),
    extraDevices: currentExtraDevices(running),
  }
  const next = { plan, extraDevices: count }
  const cents = upgradeDiff(current, next, summaryTermMonths(running), monthsLeft(running, now))
  return { action, cents: Math.max(0, cents) }
}
