import { expect, it } from 'vitest'
import { isSafeRedirect } from './safeRedirect'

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
