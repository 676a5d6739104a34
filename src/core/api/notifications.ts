/*
 * Fetches how many notifications are unread, in total and by category, with the caller's request
 * options passed on as they are.
 */
import { apiClient, type ApiRequestOptions } from '@/core/http/client'

export interface NotificationUnreadCount {
  /** Of the whole account. */
  count: number
  categories: Record<'system' | 'inbox' | 'activity', number>
}

export function getNotificationUnreadCount(options?: ApiRequestOptions) {
  return apiClient.get<NotificationUnreadCount>('/notifications/unread-count', options)
}
