/*
 * Checks that key order disappears at every depth while lists keep their order.
 */
import { expect, it } from 'vitest'
import { stableStringify } from './stableStringify'

it('writes records with the same content as the same text', () => {
  expect(stableStringify({ b: 1, a: { d: 2, c: [3, { f: 1, e: 2 }] } })).toBe(
    '{"a":{"c":[3,{"e":2,"f":1}],"d":2},"b":1}',
  )
})
