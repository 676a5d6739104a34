import { expect, it } from 'vitest'
import { trimmed } from './trimmed'

it.each([
  [' Lunch \n', 'Lunch'],
  ['\u200B\u2060 \uFEFF', ''],
  ['\u200F', ''],
  ['\u3164', ''],
  // What joins a family, or shapes a Persian word, belongs to the name.
  ['👨\u200D👩\u200D👧', '👨\u200D👩\u200D👧'],
  ['می\u200Cخواهم', 'می\u200Cخواهم'],
])('takes %j for %j', (typed, name) => {
  expect(trimmed(typed)).toBe(name)
})
