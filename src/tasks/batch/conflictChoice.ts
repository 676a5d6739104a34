import { isModeAllowed } from '../impact/conflictModes'
import type { ConflictMode, TaskPlan } from '../impact/plans'

/** How a merchant wants the tasks in the way on one display treated, and the plan on which that was decided. */
export interface ConflictChoice {
  mode: ConflictMode
  token: string
  conflictIds: readonly number[]
}

type Plan = TaskPlan | null | undefined
type Choice = ConflictChoice | undefined

const conflictIdsOf = ({ conflicts }: TaskPlan) => conflicts.map(({ scheduleId }) => scheduleId)

const inOrder = (ids: readonly number[]) => [...ids].sort((a, b) => a - b).join()

export function makeConflictChoice(plan: TaskPlan, mode: ConflictMode): ConflictChoice {
  return { mode, token: plan.token, conflictIds: conflictIdsOf(plan) }
}

/** For a new plan after the merchant's own change: it keeps a choice about the same tasks. */
export function carryConflictChoice(choice: Choice, plan: Plan): ConflictChoice | undefined {
  if (!choice || !plan?.conflicts.length) return undefined
  const isAboutTheSame = inOrder(choice.conflictIds) === inOrder(conflictIdsOf(plan))
  return isAboutTheSame && isModeAllowed([plan], choice.mode) ? { ...choice, token: plan.token } : undefined
}

/** The choice was made on this very plan. Only then does it hold where the displays' tasks may have changed. */
export function isConflictChoiceValid(choice: Choice, plan: Plan): choice is ConflictChoice {
  return (
    choice !== undefined && choice.token === plan?.token && carryConflictChoice(choice, plan) !== undefined
  )
}
