import { phoneStorage } from '@/core/storage/phoneStorage'
import { keptNames } from '@/core/storage/workStorage'

/** How the names begin under which a merchant's changes and batches are kept. */
export const changeKeys = (userId: number | undefined) => `task-change-pending:${userId ?? ''}:`
export const batchKeys = (userId: number | undefined) => `tarvo:task-batch:${userId ?? ''}:`

/** Whether the phone may keep a publication without an answer. */
export const mayKeepPublications = (userId: number | undefined) =>
  phoneStorage.keys(changeKeys(userId)).length + keptNames(batchKeys(userId)).length > 0
