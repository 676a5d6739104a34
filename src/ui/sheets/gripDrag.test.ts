/*
 * Tries the limits of a closing pull: 80 down fails against 1.2 × 70 = 84.
 */
import { expect, test } from 'vitest'
import { closesSheet } from './gripDrag'

test.each([
  [80, 10, true],
  [80, 70, false],
  [80, -70, false],
  [72, 0, false],
])('pulled %d px down and %d px sideways, the sheet closes: %s', (down, sideways, closes) => {
  expect(closesSheet(down, sideways)).toBe(closes)
})
