import type { RouteLocationRaw } from 'vue-router'
import type { IconName } from '@/ui/icons'
import { resolveNotificationAction, type Notification, type NotificationCategory } from './notification'

export const NOTIFICATION_CATEGORY_ICONS = {
  system: 'refresh',
  inbox: 'bell',
  activity: 'sparkle',
} as const satisfies Record<NotificationCategory, IconName>

const TARGETS = {
  stores: () => ({ name: 'profile', query: { tab: 'stores' } }),
  products: () => ({ name: 'profile', query: { tab: 'products' } }),
  devices: () => ({ name: 'devices' }),
  subscription: () => ({ name: 'billing' }),
  templates: () => ({ name: 'templates' }),
  ad: (id) => ({ name: 'adDetail', params: { id } }),
  publish_review: (id) => ({ name: 'publishReview', params: { id } }),
  feedback: (id) => ({ name: 'settings', params: { section: 'my-feedback' }, query: { id } }),
} as const satisfies Record<string, (refId: string) => RouteLocationRaw>

type NotificationAction = keyof typeof TARGETS

const isAction = (key: string): key is NotificationAction => Object.hasOwn(TARGETS, key)

/** The page that a notification leads to, with the key of the words for it; null when it leads nowhere. */
export function notificationTarget(
  notification: Pick<Notification, 'action' | 'refType' | 'refId'>,
): { key: NotificationAction; to: RouteLocationRaw } | null {
  const key = resolveNotificationAction(notification)
  return isAction(key) ? { key, to: TARGETS[key](String(notification.refId)) } : null
}
