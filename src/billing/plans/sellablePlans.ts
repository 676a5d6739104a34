import type { BillingPlan, BillingSummary } from '../records'
import { hasActiveSubscription, planAction } from './planAction'

export function sellablePlans(plans: readonly BillingPlan[]): BillingPlan[] {
  return plans
    .filter(({ active, code, priceCents }) => active !== false && code !== 'free_trial' && priceCents > 0)
    .sort((a, b) => a.sortOrder - b.sortOrder || a.priceCents - b.priceCents)
}

/** Of the plans that would be a step up, the one in the middle; of two, the larger. */
export function recommendedPlan(
  plans: readonly BillingPlan[],
  summary: BillingSummary | null | undefined,
): string {
  const steps = sellablePlans(plans)
    .filter((plan) => ['buy', 'upgrade'].includes(planAction(plan, summary, plans)))
    .sort((a, b) => a.priceCents - b.priceCents)
  const place = steps.length > 2 ? Math.floor((steps.length - 1) / 2) : steps.length - 1
  return steps[place]?.code ?? ''
}

/** The plan that the page opens on: the merchant's own, else what suits. */
export function firstChoice(
  plans: readonly BillingPlan[],
  summary: BillingSummary | null | undefined,
): BillingPlan | undefined {
  const sold = sellablePlans(plans)
  const codeOf = (wanted: string) => sold.find(({ code }) => code === wanted)
  return (
    (hasActiveSubscription(summary) ? codeOf(summary.planCode) : undefined) ??
    codeOf(recommendedPlan(plans, summary)) ??
    sold.find((plan) => planAction(plan, summary, plans) !== 'downgrade')
  )
}
