import { getAccountDeletion } from '@/core/api/auth'
import { readDeletionStatus, type DeletionStatus } from './deletionStatus'

/** Null when the service does not say. */
export async function fetchDeletionStatus(): Promise<DeletionStatus | null> {
  const answer = await getAccountDeletion().catch(() => null)
  return readDeletionStatus(answer?.data)
}
