import { apiClient, type ApiRequestOptions } from '@/core/http/client'

export interface NotificationUnreadCount {
  count: number
}

export function getNotificationUnreadCount(options?: ApiRequestOptions) {
  return apiClient.get<NotificationUnreadCount>('/notifications/unread-count', options)
}
