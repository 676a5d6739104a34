/*
 * Checks what the template routes read from and write to the current history entry: the address
 * one step back, and the share mark that works once.
 */
import { afterEach, expect, it } from 'vitest'
import { cameFromTemplateFeedback, markShareReturn, takeShareReturn } from './templateRoutes'

// Otherwise a mark or a back address would reach the next test.
afterEach(() => history.replaceState(null, ''))

// The address with two slashes passes the check for a leading slash but resolves to another host.
it.each([
  ['/settings/feedback?template=video--7', true],
  ['/settings/feedback?template=video--8', false],
  ['//settings/feedback?template=video--7', false],
  [null, false],
])('tells whether one step back leads to its feedback: %s', (back, isIt) => {
  history.replaceState({ back }, '')
  expect(cameFromTemplateFeedback('video--7')).toBe(isIt)
})

it('returns to a share sheet once', () => {
  history.replaceState({ back: '/' }, '')
  markShareReturn('video--7')
  // The order matters: asking for another template must leave the mark in place.
  expect([takeShareReturn('video--8'), takeShareReturn('video--7'), takeShareReturn('video--7')]).toEqual([
    false,
    true,
    false,
  ])
  expect(history.state).toMatchObject({ back: '/' })
})
