/*
 * Asks the service what is unread and turns whatever it answers into an `Unread`, where null marks
 * a figure that the answer did not give.
 */
import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { asNumber, asRecord, isRecord } from '@/core/records'
import type { NotificationCategory } from './notification'

/** As the service counts what is unread. */
export interface NotificationUnreadCount {
  /** Of the whole account. */
  count: number
  categories: Record<NotificationCategory, number>
}

/** What is unread, as far as the service told it. */
export interface Unread {
  /**
   * Null keeps "not told" apart from a true 0.
   */
  total: number | null
  categories: NotificationUnreadCount['categories'] | null
}

/**
 * The total and the categories are judged separately: `{ count: 4 }` gives total 4 and categories
 * null.
 */
export function readUnread(answer: unknown): Unread {
  const { count, categories } = asRecord(answer)
  const countOf = (category: NotificationCategory) => asNumber(asRecord(categories)[category])
  return {
    total: typeof count === 'number' ? count : null,
    categories: isRecord(categories)
      ? { system: countOf('system'), inbox: countOf('inbox'), activity: countOf('activity') }
      : null,
  }
}

export function getNotificationUnreadCount(options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/notifications/unread-count', options), readUnread)
}
