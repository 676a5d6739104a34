import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, it } from 'vitest'
import { notificationTarget } from '@/notices/categories'
import { routes } from './routes'

const router = createRouter({ history: createMemoryHistory(), routes })

it.each([
  [{ refType: 'ad', refId: 42 }, '/ad/42'],
  [{ refType: 'ad', refId: 0 }, null],
  [{ action: 'publish_review', refId: 7 }, '/publish-reviews/7'],
  [{ action: 'publish_review' }, null],
  [{ action: 'feedback', refId: 7 }, '/settings/my-feedback?id=7'],
  [{ action: 'stores' }, '/profile?tab=stores'],
  [{ action: 'subscription' }, '/billing'],
  [{ action: 'constructor', refId: 7 }, null],
  // Nothing in a notice can make another address of it.
  [{ action: 'ad', refId: '../settings?x=1' }, '/ad/..%2Fsettings%3Fx=1'],
])('a notice with %j leads to %s', (notice, address) => {
  const target = notificationTarget(notice)
  expect(target && router.resolve(target.to).fullPath).toBe(address)
})
