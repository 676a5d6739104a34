import { expect, it } from 'vitest'
import { formatBytes } from './bytes'

it.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1536, '1.5 KB'],
  [100 * 1024, '100 KB'],
  [1024 ** 2 - 1, '1024 KB'],
  [18_400_000, '17.5 MB'],
  [2048 * 1024 ** 4, '2048 TB'],
])('writes %d bytes as %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text)
})
