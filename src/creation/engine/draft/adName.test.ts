import { expect, it } from 'vitest'
import { ownName } from './adName'
import { createCreationDraft } from './creationDraft'

it.each([
  ['Two bowls', 'Two bowls', ''],
  ['Lunch', 'Two bowls', 'Lunch'],
  // Saved without a headline while the app spoke another language.
  ['我的 AI 廣告', '', ''],
  ['My AI ad', 'Two bowls', 'My AI ad'],
])('of "%s", an ad about "%s", the merchant has named "%s"', (name, theme, own) => {
  expect(ownName({ ...createCreationDraft(), name, theme })).toBe(own)
})
