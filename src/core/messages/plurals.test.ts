/*
 * Checks both plural rules at the edges of their ranges.
 */
import { expect, it } from 'vitest'
import { arabicPluralRule, twoFormRule } from './plurals'

// Above 2 the last two digits decide: 103 leaves 3 and takes form 3, 102 leaves 2 and takes 5.
it.each([
  [0, 0],
  [1, 1],
  [2, 2],
  [3, 3],
  [10, 3],
  [11, 4],
  [99, 4],
  [100, 5],
  [102, 5],
  [103, 3],
  [111, 4],
  [-3, 3],
  [2.5, 5],
  [Infinity, 5],
])('Arabic counts %d with form %d of six', (count, form) => {
  expect(arabicPluralRule(count, 6)).toBe(form)
})

it('keeps the first of two forms for exactly one', () => {
  expect([0, 0.5, 1, 2].map((count) => twoFormRule(count, 2))).toEqual([1, 1, 0, 1])
})
