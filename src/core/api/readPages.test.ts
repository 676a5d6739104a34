import { expect, it } from 'vitest'
import { reloadRequest } from './readPages'

it.each([
  [0, [1], 20],
  [45, [1], 60],
  [100, [1], 100],
  [130, [1, 2], 80],
  [201, [1, 2, 3], 80],
])('%i rows come back as pages %j of %i', (rows, numbers, pageSize) => {
  expect(reloadRequest(rows)).toEqual({ numbers, pageSize })
})
