import type { BillingPlan, BillingSummary } from '../records'

type Summary = BillingSummary | null | undefined

/** What choosing a plan means for the one that runs. */
export type PlanAction = 'buy' | 'renew' | 'upgrade' | 'downgrade'

/** A trial is not one: the first plan is bought, and neither renewed nor upgraded. */
export function hasActiveSubscription(summary: Summary): summary is BillingSummary {
  return summary?.status === 'active' && !['none', 'free_trial'].includes(summary.planCode)
}

const isCurrentPlan = (plan: BillingPlan, summary: Summary) =>
  hasActiveSubscription(summary) && summary.planCode === plan.code

export function planMonthlyCents(plan: BillingPlan, extraDevices = 0): number {
  return plan.priceCents + extraDevices * (plan.extraDevicePriceCents ?? 0)
}

export function currentExtraDevices(summary: Summary): number {
  return summary?.extraDevices ?? 0
}

/** The most extra devices that go with a plan. What the merchant has already may be more than is sold today. */
export function extraDeviceLimit(plan: BillingPlan, summary: Summary): number {
  const { maxExtraDevices = 0 } = plan
  return isCurrentPlan(plan, summary)
    ? Math.max(maxExtraDevices, currentExtraDevices(summary))
    : maxExtraDevices
}

/** The least: while a plan runs, devices are only added to it. */
export function extraDeviceMinimum(plan: BillingPlan, summary: Summary): number {
  return isCurrentPlan(plan, summary) ? currentExtraDevices(summary) : 0
}

export function isValidExtraDevices(plan: BillingPlan, summary: Summary, count: number): boolean {
  return Number.isInteger(count) && count >= 0 && count <= extraDeviceLimit(plan, summary)
}

/** As many as keep all of today's devices, where the plan sells that many. */
export function defaultExtraDevices(plan: BillingPlan, summary: Summary): number {
  if (!hasActiveSubscription(summary)) return 0
  if (isCurrentPlan(plan, summary)) return currentExtraDevices(summary)
  const missing = (summary.deviceQuota ?? 0) - (plan.deviceQuota ?? 0)
  return Math.min(Math.max(0, missing), plan.maxExtraDevices ?? 0)
}

export function planAction(
  plan: BillingPlan,
  summary: Summary,
  plans: readonly BillingPlan[],
  extraDevices = defaultExtraDevices(plan, summary),
): PlanAction {
  if (!hasActiveSubscription(summary)) return 'buy'
  const currentExtra = currentExtraDevices(summary)
  if (isCurrentPlan(plan, summary)) {
    if (extraDevices === currentExtra) return 'renew'
    return extraDevices > currentExtra ? 'upgrade' : 'downgrade'
  }
  const current = plans.find(({ code }) => code === summary.planCode)
  const currentDevices = summary.deviceQuota ?? (current?.deviceQuota ?? 0) + currentExtra
  const isMore =
    plan.priceCents > (current?.priceCents ?? 0) &&
    (plan.deviceQuota ?? 0) + extraDevices >= currentDevices &&
    planMonthlyCents(plan, extraDevices) > (current ? planMonthlyCents(current, currentExtra) : 0)
  return isMore ? 'upgrade' : 'downgrade'
}

/** Judged by the plans alone: however many devices are typed in, a smaller plan stays one. */
export function isDowngrade(plan: BillingPlan, summary: Summary, plans: readonly BillingPlan[]): boolean {
  return planAction(plan, summary, plans) === 'downgrade'
}

/** How many extra devices are proposed with a plan that is chosen. */
export function initialExtraDevices(
  plan: BillingPlan,
  summary: Summary,
  plans: readonly BillingPlan[],
): number {
  return isDowngrade(plan, summary, plans) ? 0 : defaultExtraDevices(plan, summary)
}
