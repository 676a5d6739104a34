import type { Router } from 'vue-router'
import type { DeletionStep } from './deletionStatus'

interface Entry {
  position?: number
  /** How many steps lie between the notice and this one. They outlive a reload. */
  deletionSteps?: number
}

const entry = (): Entry => (history.state as Entry | null) ?? {}

export function openNextStep(router: Router, step: DeletionStep) {
  const deletionSteps = (entry().deletionSteps ?? 0) + 1
  return router.push({ path: `/settings/${step}`, state: { deletionSteps } })
}

/** Called on a step. The result tells, on whatever page, how far back the notice lies by then. */
export function distanceToNotice(): () => number {
  const { position = 0, deletionSteps = 0 } = entry()
  return () => (entry().position ?? 0) - position + deletionSteps
}
