import { CONFLICT_MODES, type ConflictMode, type OfferedMode, type TaskPlan } from './plans'

export interface ModeOption {
  value: ConflictMode
  enabled: boolean
  /** Why it cannot be chosen; the service may give none. */
  reason?: string
}

/** What a merchant can choose for all of these plans together, or null when no task is in the way. */
export function modeOptions(plans: readonly TaskPlan[]): ModeOption[] | null {
  const conflicting = plans.filter(({ conflicts }) => conflicts.length)
  if (!conflicting.length) return null
  const offers = conflicting.map(({ modes, choices }) => (modes?.length ? modes : (choices ?? [])))

  return CONFLICT_MODES.flatMap((value): ModeOption[] => {
    const entries = offers.map((offer) => offer.find((mode) => mode.value === value))
    if (!entries.every((entry): entry is OfferedMode => entry !== undefined)) return []
    const refused = entries.find(({ enabled }) => !enabled)
    return [refused ? { value, enabled: false, reason: refused.reason } : { value, enabled: true }]
  })
}

export function isModeAllowed(plans: readonly TaskPlan[], mode: string): boolean {
  const options = modeOptions(plans)
  return options === null || options.some(({ value, enabled }) => enabled && value === mode)
}
