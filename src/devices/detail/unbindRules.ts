import { ApiError, isHttpNotFound } from '@/core/http/errors'
import { asRecord, asText } from '@/core/records'
import type { UnbindCheck } from '../api'

/** The tasks that keep a display from being unbound. */
export interface UnbindBlock {
  active: number
  scheduled: number
}

/** Why the service refused, as it says in the body of an HTTP refusal; empty for every other failure. */
export function unbindErrorCode(error: unknown): string {
  const body = error instanceof ApiError ? asRecord(error.response?.data) : {}
  const { errorCode } = asRecord(body.data)
  return asText(errorCode)
}

/** What the check says about unbinding a display. */
export type UnbindVerdict = { block: UnbindBlock } | { owedStops: number } | 'gone' | 'unknown'

export function readUnbindCheck(answer: UnbindCheck | null): UnbindVerdict {
  const { canUnbind, active, scheduled, offlineStopPending } = answer ?? {}
  // Only a clear no stands in the way.
  return canUnbind === false
    ? { block: { active: active || 0, scheduled: scheduled || 0 } }
    : { owedStops: Number(offlineStopPending) || 0 }
}

export function readUnbindCheckFailure(error: unknown): UnbindVerdict {
  if (!isHttpNotFound(error)) return 'unknown'
  // A service that has no such check still lets the merchant confirm.
  return unbindErrorCode(error) ? 'gone' : { owedStops: 0 }
}
