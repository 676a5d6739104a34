import { takeDeletionReceipt, type DeletionReceipt } from '@/account/deletion/deletionNotice'
import type { SignOutReason } from '@/core/http/forcedSignOut'

/** Why the last session ended, when the merchant did not just sign out. */
export type SessionEnd = SignOutReason | DeletionReceipt

export function readSessionEnd(reason: unknown): SessionEnd | null {
  return takeDeletionReceipt() ?? (reason === 'elsewhere' || reason === 'expired' ? reason : null)
}
