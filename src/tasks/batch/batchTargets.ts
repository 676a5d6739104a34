import { asRecord, isRecord, readEach } from '@/core/records'
import { envelopeErrorCode } from '../submission/refusal'
import { isConflictChoiceValid, type ConflictChoice } from './conflictChoice'
import type { BatchPlanTarget } from './taskBatch'

/** What a merchant has to know about a display before publishing; the first two come first. */
export type TargetCategory = 'abnormal' | 'conflict' | 'offline' | 'normal'

export function batchTargetCategory(
  target: BatchPlanTarget | undefined,
  choice: ConflictChoice | undefined,
  isOnline: boolean,
): TargetCategory {
  if (target?.status !== 'ok' || !target.plan) return 'abnormal'
  if (target.plan.conflicts.length && !isConflictChoiceValid(choice, target.plan)) return 'conflict'
  return isOnline ? 'normal' : 'offline'
}

/** A display of a batch that was refused, and what was wrong with it. */
export interface RejectedTarget {
  deviceId: number
  /** "ok": nothing; it was refused together with the rest. */
  status:
    'device_unavailable' | 'store_changed' | 'plan_changed' | 'resolution_required' | 'ok' | (string & {})
}

export function readRejectedTargets(value: unknown): RejectedTarget[] {
  return readEach(value, (target) =>
    isRecord(target) && Number.isInteger(target.deviceId) && typeof target.status === 'string'
      ? { deviceId: Number(target.deviceId), status: target.status }
      : null,
  )
}

/** The displays of a batch that the service refused as a whole, or null after any other failure. */
export function batchRejectedTargets(error: unknown): RejectedTarget[] | null {
  const { code, data } = asRecord(error)
  const { targets } = asRecord(data)
  const isRejected = code === 409 && envelopeErrorCode(error) === 'batch_rejected' && Array.isArray(targets)
  return isRejected ? readRejectedTargets(targets) : null
}

/** It leaves the batch, or the merchant decides again, or it only waits for the others. */
export function rejectedTargetAction(status: RejectedTarget['status']): 'remove' | 'recheck' | 'collateral' {
  if (status === 'store_changed' || status === 'device_unavailable') return 'remove'
  return status === 'plan_changed' || status === 'resolution_required' ? 'recheck' : 'collateral'
}
