/*
 * Feeds plain view objects to `coveredHeight`: 800 - 500 - 120 leaves 180, while a scale of 2
 * gives 0 although 400 px are missing.
 */
import { expect, test } from 'vitest'
import { coveredHeight } from './useKeyboardHeight'

test.each([
  ['closed', { height: 800, offsetTop: 0, scale: 1 }, 0],
  ['open', { height: 500, offsetTop: 0, scale: 1 }, 300],
  ['open on a page that moved up for it', { height: 500, offsetTop: 120, scale: 1 }, 180],
  ['closed on a magnified page', { height: 400, offsetTop: 0, scale: 2 }, 0],
])('a keyboard that is %s covers %o of a window 800 px high: %d px', (_, view, covered) => {
  expect(coveredHeight(800, view)).toBe(covered)
})
