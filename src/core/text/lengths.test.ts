import { expect, it } from 'vitest'
import { cutText } from './lengths'

it.each([
  ['noodles', 3, 'noo'],
  ['牛肉麵', 2, '牛肉'],
  ['a👩‍🍳b', 3, 'a'],
  ['cafe\u0301', 4, 'caf'],
])('cuts %s to %d units as %s', (text, units, expected) => {
  expect(cutText(text, units)).toBe(expected)
})
