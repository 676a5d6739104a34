import { isNonRetryableError } from '@/core/http/errors'
import { getAccountDeletion } from './api'
import type { DeletionStatus } from './deletionStatus'

/** The merchant has waited for an answer already. */
const SHORT_WAIT = 8000

/** Null when the service does not say. */
export function fetchDeletionStatus(timeout?: number): Promise<DeletionStatus | null> {
  return getAccountDeletion(timeout).then(
    ({ data }) => data,
    () => null,
  )
}

/** Whether a step that failed was done all the same: its answer can get lost. Null when the service refused it. */
export async function fetchStatusAfter(failure: unknown): Promise<DeletionStatus | null> {
  return isNonRetryableError(failure) ? null : fetchDeletionStatus(SHORT_WAIT)
}
