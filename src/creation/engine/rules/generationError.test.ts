import { expect, it } from 'vitest'
import { generationErrorKey } from './generationError'

it.each([
  ['confirmed_copy_layout: too long to fit the image', 'creator.layoutFailed'],
  ['could not download image from url', 'creatorFlow.referenceFailed'],
  ['generated video: cannot persist', 'creatorFlow.resultSaveFailed'],
  ['violates our Content Policy', 'creatorFlow.contentRejected'],
  ['HTTP 429', 'creatorFlow.generationFailed'],
])('tells "%s" as %s', (text, key) => {
  expect(generationErrorKey(text)).toBe(key)
})
