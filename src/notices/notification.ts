// The service reads this file, too, and knows no '@'.
import { hasId } from '../core/records'

/** What the service tells a merchant. What it leaves out counts as empty. */
export interface Notification {
  id: number
  title: string
  /** Line breaks separate its paragraphs. */
  content?: string | null
  /** Anything but a `NotificationCategory` counts as none. */
  category?: NotificationCategory | (string & {})
  type?: 'ad' | 'device' | 'alert' | (string & {})
  /** What can be done about it. */
  action?: string
  refType?: 'ad' | (string & {})
  refId?: number | string
  isRead?: boolean
  createdAt: string
}

export function readNotification(value: unknown): Notification | null {
  return hasId(value) ? (value as Notification) : null
}

/** In the order of their tabs. */
export const NOTIFICATION_CATEGORIES = ['system', 'inbox', 'activity'] as const
export type NotificationCategory = (typeof NOTIFICATION_CATEGORIES)[number]

export function isNotificationCategory(value: unknown): value is NotificationCategory {
  return NOTIFICATION_CATEGORIES.some((category) => category === value)
}

/** Where a notification is shown and counted; its own field may be empty or unknown to the app. */
export function resolveNotificationCategory({
  category,
  type = '',
}: Pick<Notification, 'category' | 'type'>): NotificationCategory {
  if (isNotificationCategory(category)) return category
  return ['ad', 'device', 'alert'].includes(type) ? 'inbox' : 'system'
}

/** These lead to one record and are nothing without it. */
const ACTIONS_ON_A_RECORD = ['ad', 'publish_review', 'feedback']

/** The key of what can be done about a notification, or the empty text. */
export function resolveNotificationAction({
  action,
  refType,
  refId,
}: Pick<Notification, 'action' | 'refType' | 'refId'>): string {
  const key = action || (refType === 'ad' ? 'ad' : '')
  return ACTIONS_ON_A_RECORD.includes(key) && !refId ? '' : key
}

/** What a merchant can have notifications about, in the order of the switches. */
export const NOTIFICATION_PREF_KEYS = ['creation', 'publishing', 'device', 'service', 'marketing'] as const
export type NotificationPrefKey = (typeof NOTIFICATION_PREF_KEYS)[number]
export type NotificationPreferences = Record<NotificationPrefKey, boolean>

/** All of them, or null from a service that does not keep each. */
export function readNotificationPreferences(value: unknown): NotificationPreferences | null {
  const given: Partial<NotificationPreferences> = Object(value)
  const isWhole = NOTIFICATION_PREF_KEYS.every((key) => typeof given[key] === 'boolean')
  return isWhole ? (given as NotificationPreferences) : null
}
