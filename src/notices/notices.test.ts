import { expect, it } from 'vitest'
import { resolveNotificationCategory } from './notification'
import { paragraphsOf } from './paragraphs'
import { readUnread } from './unread'

it.each([
  [{ category: 'activity', type: 'ad' }, 'activity'],
  [{ category: 'news', type: 'device' }, 'inbox'],
  [{ type: 'order' }, 'system'],
  [{}, 'system'],
])('files %j under %s', (notice, category) => {
  expect(resolveNotificationCategory(notice)).toBe(category)
})

it('takes of the unread counts what the service told', () => {
  expect(readUnread({ count: 3, categories: { inbox: 3 } })).toEqual({
    total: 3,
    categories: { system: 0, inbox: 3, activity: 0 },
  })
  expect(readUnread(null)).toEqual({ total: null, categories: null })
})

it('reads runs of line breaks as one end of a paragraph, and a notice without content as none', () => {
  expect(['A\n\n\n B\n', ' \n ', null, undefined].map(paragraphsOf)).toEqual([['A', 'B'], [], [], []])
})
