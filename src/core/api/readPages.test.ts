import { expect, it } from 'vitest'
import { NO_PAGES, reloadRequest, withAnswers } from './readPages'

it.each([
  [0, [1], 20],
  [45, [1], 60],
  [100, [1], 100],
  [130, [1, 2], 80],
  [201, [1, 2, 3], 80],
])('%i rows come back as pages %j of %i', (rows, numbers, pageSize) => {
  expect(reloadRequest(rows)).toEqual({ numbers, pageSize })
})

it.each([
  [1, 20, 45, true],
  [3, 5, 45, false],
  [1, 20, undefined, true],
  [1, 19, undefined, false],
  [1, 0, 45, false],
])('after page %i with %i rows, of %s in all, there is more: %s', (page, length, total, more) => {
  const list = Array.from({ length }, (_, index) => ({ id: index + 1 }))
  const request = { numbers: [page], pageSize: 20 }
  expect(withAnswers(NO_PAGES, [{ list, total }], request).more).toBe(more)
})
