import { expect, it } from 'vitest'
import { NO_PAGES, reloadRequest } from './assetPages'

it.each([
  [0, [1], 20],
  [45, [1], 60],
  [100, [1], 100],
  [130, [1, 2], 80],
  [201, [1, 2, 3], 80],
])('%i rows come back as pages %j of %i', (length, numbers, pageSize) => {
  const rows = Array.from({ length }, (_, id) => ({ id }))
  expect(reloadRequest({ ...NO_PAGES, rows })).toEqual({ numbers, pageSize })
})
