import { isId, isRecord } from '@/core/records'
import { storedRecord } from '@/core/storage/storedRecord'

/** An accepted request, for the sign-in page that follows it. */
export interface DeletionReceipt {
  scheduledAt: string
}

/** A request that was taken back, for the page that follows. */
export interface DeletionCancelReceipt {
  userId: number
  cancelledAt: string
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

const receipt = storedRecord<DeletionReceipt>({
  key: 'tarvo-account-deletion-receipt-v1',
  storage: 'session',
  read: (value) => (isRecord(value) && isText(value.scheduledAt) ? { scheduledAt: value.scheduledAt } : null),
})

const cancelReceipt = storedRecord<DeletionCancelReceipt>({
  key: 'tarvo-account-deletion-cancelled-v1',
  storage: 'session',
  read: (value) =>
    isRecord(value) && isId(value.userId) && isText(value.cancelledAt)
      ? { userId: value.userId, cancelledAt: value.cancelledAt }
      : null,
})

export function saveDeletionReceipt(scheduledAt: string): void {
  receipt.write({ scheduledAt })
}

/** Null from the second time on: it is shown once. */
export function takeDeletionReceipt(): DeletionReceipt | null {
  const taken = receipt.read()
  receipt.remove()
  return taken
}

export function saveDeletionCancelReceipt(userId: number, cancelledAt: string): void {
  cancelReceipt.write({ userId, cancelledAt })
}

export function readDeletionCancelReceipt(userId: number): DeletionCancelReceipt | null {
  const kept = cancelReceipt.read()
  return kept?.userId === userId ? kept : null
}

export const clearDeletionCancelReceipt = cancelReceipt.remove
