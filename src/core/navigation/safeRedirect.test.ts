/*
 * Checks which paths a page, and a creation page in particular, may go back to.
 */
import { expect, it } from 'vitest'
import { isCreationSource, isSafeRedirect } from './safeRedirect'

it.each([
  ['/devices/3?x=1', true],
  ['/create', true],
  ['/create/ai?flow=1', false],
  ['/login?x', false],
  ['/loginx', true],
  ['//evil.example', false],
  ['devices', false],
])('%s is a page to go back to: %s', (path, safe) => {
  expect(isSafeRedirect(path)).toBe(safe)
})

// The canvas is the one page below `/create/` that a creation page accepts; other paths follow
// `isSafeRedirect`.
it.each([
  ['/create/canvas?adId=3', true],
  ['/create/ai?adId=3', false],
  ['/ad/3', true],
  [null, false],
])('a creation page steps back to %s: %s', (previous, steps) => {
  expect(isCreationSource(previous)).toBe(steps)
})
