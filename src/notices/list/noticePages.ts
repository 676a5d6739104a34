import type { NotificationUnreadCount } from '@/core/api/notifications'
import type { PagedList } from '@/core/http/client'
import { isRecord } from '@/core/records'
import { resolveNotificationCategory, type Notification, type NotificationCategory } from '../notification'

export const PAGE_SIZE = 20

/** A notification that is shown already stays in its place, as its newer record tells it. */
export function withPage(
  shown: readonly Notification[],
  page: readonly Notification[],
  category: NotificationCategory,
): Notification[] {
  const ofCategory = page.filter((notice) => resolveNotificationCategory(notice) === category)
  return [...new Map([...shown, ...ofCategory].map((notice) => [notice.id, notice])).values()]
}

/** Whether the service holds more after this page. */
export function hasMoreAfter(page: number, { list, total }: Partial<PagedList<Notification>>): boolean {
  if (!list?.length) return false
  return typeof total === 'number' ? page * PAGE_SIZE < total : list.length === PAGE_SIZE
}

/** What is unread, as far as the service told it. */
export interface Unread {
  total: number | null
  categories: Record<NotificationCategory, number> | null
}

export function readUnread(answer: Partial<NotificationUnreadCount> | null): Unread {
  const categories: unknown = answer?.categories
  const countOf = (category: NotificationCategory) => {
    const count = isRecord(categories) ? categories[category] : 0
    return typeof count === 'number' ? count : 0
  }
  return {
    total: typeof answer?.count === 'number' ? answer.count : null,
    categories: isRecord(categories)
      ? { system: countOf('system'), inbox: countOf('inbox'), activity: countOf('activity') }
      : null,
  }
}
