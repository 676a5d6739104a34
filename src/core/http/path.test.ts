/*
 * Checks that an id stays one path segment even after `URL` has resolved the dots, for which
 * `%2E%2E` also counts as `..`.
 */
import { expect, it } from 'vitest'
import { path } from './path'

it.each([
  [7, '/devices/7/tasks'],
  ['a/../../auth/logout?x#y', '/devices/a%2F..%2F..%2Fauth%2Flogout%3Fx%23y/tasks'],
  ['..', '/devices/%252E%252E/tasks'],
])('keeps %s inside its segment', (id, expected) => {
  expect(path`/devices/${id}/tasks`).toBe(expected)
  expect(new URL(expected, 'http://shop').pathname).toBe(expected)
})
