import type { NotificationPrefKey } from '@/notices/notification'

/** What a merchant did to the notices. The notices themselves follow from what happened in the shop. */
export interface NoticeBox {
  accountId: number
  /** What came up to these times is read, or deleted. */
  readUntil: number
  deletedUntil: number
  /** Those that were treated one by one since. */
  marks: { noticeId: number; is: 'read' | 'unread' | 'deleted' }[]
  /** When they turned the notices of a subject off or on, in the order of time. All are on at first. */
  choices: { subject: NotificationPrefKey; isOn: boolean; at: number }[]
}
