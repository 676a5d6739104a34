import { expect, it } from 'vitest'
import { hasMoreAfter, readUnread, withPage } from './list/noticePages'
import { resolveNotificationCategory, type Notification } from './notification'
import { paragraphsOf } from './paragraphs'

it.each([
  [{ category: 'activity', type: 'ad' }, 'activity'],
  [{ category: 'news', type: 'device' }, 'inbox'],
  [{ type: 'order' }, 'system'],
  [{}, 'system'],
])('files %j under %s', (notice, category) => {
  expect(resolveNotificationCategory(notice)).toBe(category)
})

const notice = (id: number, given: Partial<Notification> = {}): Notification => ({
  ...{ id, title: `${id}`, category: 'inbox', createdAt: '' },
  ...given,
})

it('adds a page without showing a notification twice or under another category', () => {
  const newer = notice(1, { isRead: true })
  const page = [notice(3), newer, notice(4, { category: 'system' })]
  expect(withPage([notice(1), notice(2)], page, 'inbox')).toEqual([newer, notice(2), notice(3)])
})

it('knows whether there is more', () => {
  const full = Array.from({ length: 20 }, (_, id) => notice(id))
  const cases = [
    hasMoreAfter(1, { list: full, total: 45 }),
    hasMoreAfter(3, { list: full.slice(15), total: 45 }),
    hasMoreAfter(1, { list: full }),
    hasMoreAfter(2, { list: full.slice(1) }),
    hasMoreAfter(1, { list: [], total: 45 }),
  ]
  expect(cases).toEqual([true, false, true, false, false])
})

it('takes of the unread counts what the service told', () => {
  expect(readUnread({ count: 3, categories: { inbox: 3 } as never })).toEqual({
    total: 3,
    categories: { system: 0, inbox: 3, activity: 0 },
  })
  expect(readUnread(null)).toEqual({ total: null, categories: null })
})

it('reads runs of line breaks as one end of a paragraph', () => {
  expect([paragraphsOf('A\n\n\n B\n'), paragraphsOf(' \n ')]).toEqual([['A', 'B'], []])
})
