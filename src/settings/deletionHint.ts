import { formatDate } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import type { UserInfo } from '@/core/stores/user'

/** Below "Delete account": when it happens, once the merchant has asked for it. */
export function deletionHint(user: Pick<UserInfo, 'deletionScheduledAt'> | null): string {
  const date = formatDate(user?.deletionScheduledAt)
  return date ? t('set.deletion.rowPending', { date }) : t('set.deletion.rowHint')
}
