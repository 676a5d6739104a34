import { asRecord, isRecord } from '@/core/records'
import type { NotificationCategory } from '../notification'

/** What is unread, as far as the service told it. */
export interface Unread {
  total: number | null
  categories: Record<NotificationCategory, number> | null
}

export function readUnread(answer: unknown): Unread {
  const { count, categories } = asRecord(answer)
  const countOf = (category: NotificationCategory) => {
    const unread = asRecord(categories)[category]
    return typeof unread === 'number' ? unread : 0
  }
  return {
    total: typeof count === 'number' ? count : null,
    categories: isRecord(categories)
      ? { system: countOf('system'), inbox: countOf('inbox'), activity: countOf('activity') }
      : null,
  }
}
