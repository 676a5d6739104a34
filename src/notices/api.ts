import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { errorCode } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { pageOf, readAnswer, readAnswerIfAny } from '@/core/http/readAnswer'
import {
  readNotification,
  readNotificationPreferences,
  type NotificationCategory,
  type NotificationPreferences,
} from './notification'

interface NotificationQuery {
  /** From 1. */
  page: number
  pageSize: number
  category: NotificationCategory
}

export function listNotifications(query: NotificationQuery, options?: ApiRequestOptions) {
  return readAnswer(
    apiClient.get('/notifications', { ...options, params: { ...query } }),
    pageOf(readNotification),
  )
}

export function getNotification(id: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/notifications/${id}`, options), readNotification)
}

export function markNotificationRead(id: number, options?: ApiRequestOptions) {
  return apiClient.put(path`/notifications/${id}/read`, undefined, options)
}

export function markNotificationUnread(id: number, options?: ApiRequestOptions) {
  return apiClient.put(path`/notifications/${id}/unread`, undefined, options)
}

/** Those of every category. */
export function markAllNotificationsRead() {
  return apiClient.put('/notifications/read-all')
}

/** One that is gone is deleted, as it is when the first answer was lost. */
export async function deleteNotification(id: number): Promise<void> {
  try {
    await apiClient.delete(path`/notifications/${id}`)
  } catch (error) {
    if (errorCode(error) !== 404) throw error
  }
}

/** Those of every category. */
export function deleteAllNotifications() {
  return apiClient.delete('/notifications')
}

/** Refused with 404 by a service that keeps none, or not each. */
export function getNotificationPrefs(options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/notifications/preferences', options), readNotificationPreferences, 404)
}

/** Sends only what changes; the answer holds all of them. */
export function updateNotificationPrefs(
  changed: Partial<NotificationPreferences>,
  options?: ApiRequestOptions,
) {
  return readAnswerIfAny(
    apiClient.put('/notifications/preferences', changed, options),
    readNotificationPreferences,
  )
}
