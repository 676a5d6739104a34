import { t } from '@/core/messages/catalog'
import type { BillingPlan } from './records'

/** Chooses the drawing and the colour of a plan. */
export type PlanTier = 'free' | 'basic' | 'normal' | 'plus' | 'super'

/** Stand beside the name of a plan, alike in every language. */
export const PLAN_TIER_LABELS: Readonly<Record<PlanTier, string>> = {
  free: 'Free',
  basic: 'Basic',
  normal: 'Normal',
  plus: 'Plus',
  super: 'Super',
}

const PLANS = new Map<unknown, readonly [name: string, tier: PlanTier]>([
  ['none', ['billing.planNone', 'free']],
  ['basic', ['billing.planBasic', 'basic']],
  ['silver', ['billing.planSilver', 'normal']],
  ['gold', ['billing.planGold', 'plus']],
  ['diamond', ['billing.planDiamond', 'super']],
])

/** The text that names a plan; none for a plan that came later than this version. */
export function planNameKey(code: string | undefined): string | undefined {
  return PLANS.get(code)?.[0]
}

/** A plan that came later has its name in the catalogue, where that is at hand. */
export function planDisplayName(code: string | undefined, plans: readonly BillingPlan[] = []): string {
  const key = planNameKey(code)
  return key ? t(key) : plans.find((plan) => plan.code === code)?.name || code || '-'
}

export function planTier(code: string | undefined): PlanTier {
  return PLANS.get(code)?.[1] ?? 'normal'
}
