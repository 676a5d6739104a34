import { ApiError, errorCode, readEnvelope } from '@/core/http/errors'
import { asRecord, asText } from '@/core/records'

/** What the service says beside its refusal; an empty record where it says nothing. */
export function maintenanceErrorData(error: unknown): Record<string, unknown> {
  if (!(error instanceof ApiError)) return {}
  return asRecord(error.data ?? readEnvelope(error.response?.data).data)
}

/**
 * Why a call about a display's care failed: the service's own code, "unknown" when it answered without one, "network"
 * when no answer came, so that nobody knows what became of the call.
 */
export function maintenanceErrorCode(error: unknown): string {
  const hasAnswered = error instanceof ApiError && (error.response !== undefined || (error.code ?? -1) !== -1)
  return asText(maintenanceErrorData(error).errorCode) || (hasAnswered ? 'unknown' : 'network')
}

/** It may have got through all the same, or still do so. */
export function isUnclear(error: unknown): boolean {
  const code = errorCode(error) ?? 0
  return maintenanceErrorCode(error) === 'network' || code === 408 || (code >= 500 && code <= 599)
}
