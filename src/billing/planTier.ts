/** Chooses the drawing and the colour of a plan. */
export type PlanTier = 'free' | 'basic' | 'normal' | 'plus' | 'super'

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

export function planTier(code: string | undefined): PlanTier {
  return PLANS.get(code)?.[1] ?? 'normal'
}
