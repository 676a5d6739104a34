import { expect, it } from 'vitest'
import { checkMediaBatch, mediaKindOfFile } from './mediaFiles'

it.each([
  ['a.png', 'image/png', 'image'],
  ['a.MP4', '', 'video'],
  ['a.webm', 'video/webm', 'video'],
  ['a.mov', 'video/quicktime', null],
  ['a.mp4', 'video/quicktime', null],
])('takes %s of type "%s" for %s', (name, type, kind) => {
  expect(mediaKindOfFile(new File([], name, { type }))).toBe(kind)
})

it('adds all of the picked files or none', () => {
  const [photo, note] = [new File([], 'a.png'), new File([], 'a.txt')]
  expect(checkMediaBatch([photo], 5)).toBeNull()
  expect(checkMediaBatch([photo, note], 4)).toBe('prod.mediaTypeInvalid')
  expect(checkMediaBatch([photo, note], 5)).toBe('prod.mediaLimit')
})
