/*
 * Feeds the remembered login names broken, overlong and repeated input, and checks when the guide
 * counts as seen.
 */
import { expect, it } from 'vitest'
import {
  forgetRecentAccount,
  markOnboardingSeen,
  onboardingSeen,
  readRecentAccounts,
  rememberRecentAccount,
} from './recentAccounts'

// In the last row the blank and the number are dropped before the cut to five, so only 'f' is left
// over.
it.each([
  ['{"a":1}', []],
  ['not json', []],
  ['[" ",7,"a","b","c","d","e","f"]', ['a', 'b', 'c', 'd', 'e']],
])('reads %s as %o', (stored, names) => {
  localStorage.setItem('login-recent-accounts', stored)
  expect(readRecentAccounts()).toEqual(names)
})

it('keeps the newest five names, each once', () => {
  // The padded ' anna ' moves 'anna' to the front; 'f' then pushes out 'bob', the oldest.
  for (const name of ['bob', 'anna', 'c', 'd', 'e', ' anna ', 'f']) rememberRecentAccount(name)
  expect(readRecentAccounts()).toEqual(['f', 'anna', 'e', 'd', 'c'])
})

it('counts the guide as seen while an account is remembered or the flag is set', () => {
  expect(onboardingSeen()).toBe(false)
  rememberRecentAccount('anna')
  expect(onboardingSeen()).toBe(true)
  forgetRecentAccount('anna')
  expect(onboardingSeen()).toBe(false)
  markOnboardingSeen()
  expect(onboardingSeen()).toBe(true)
})
