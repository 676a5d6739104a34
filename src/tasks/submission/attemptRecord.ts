import type { PendingChange } from '../changes/pendingChange'

/** The last submission of a page, kept from before it is sent until its outcome is known. */
export interface AttemptRecord {
  key: string
  /** Something was sent, even where it can no longer be read what. */
  exists: () => boolean
  read: () => PendingChange | null
  write: (change: PendingChange) => void
  remove: () => void
}
