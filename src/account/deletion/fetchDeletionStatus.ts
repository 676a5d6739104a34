import { getAccountDeletion } from './api'
import type { DeletionStatus } from './deletionStatus'

/** For a merchant who has waited for another answer already. */
export const SHORT_WAIT = 8000

/** Null when the service does not say. */
export function fetchDeletionStatus(timeout?: number): Promise<DeletionStatus | null> {
  return getAccountDeletion(timeout).then(
    ({ data }) => data,
    () => null,
  )
}
