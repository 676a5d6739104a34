/*
 * Checks the guide's rules without a page: reading a slide or trail that may be malformed, finding
 * the way back, and telling a swipe from a scroll.
 */
import { expect, test } from 'vitest'
import { placeBefore, readSlide, readTrail, swipedSlides } from './guide'

test.each([
  ['3', 3],
  ['7', 1],
  ['2.5', 1],
  ['abc', 1],
  [undefined, 1],
  [['2'], 1],
])('the address names slide %j: the guide opens at %i', (query, slide) => {
  expect(readSlide(query)).toBe(slide)
})

test('a stored trail keeps only slides that exist', () => {
  expect(readTrail([1, 9, '2', 3])).toEqual([1, 3])
  expect(readTrail({ 0: 1 })).toEqual([])
})

test('back returns to the slide seen before, then to the one in front', () => {
  // The trail's last entry is the current slide 2 and is skipped, so 3 comes next and [1] remains.
  const seen = placeBefore({ slide: 2, trail: [1, 3, 2] })
  expect(seen).toEqual({ slide: 3, trail: [1] })
  expect(placeBefore(seen)).toEqual({ slide: 1, trail: [] })
  expect(placeBefore({ slide: 3, trail: [] })).toEqual({ slide: 2, trail: [] })
})

// The third drag is wide enough, but 60 is not more than 1.5 × 50 = 75; the fourth stays under the
// 50 needed.
test.each([
  [-60, 30, 1],
  [60, -30, -1],
  [-60, 50, 0],
  [-40, 0, 0],
])('a drag by %i, %i moves on by %i', (dx, dy, slides) => {
  expect(swipedSlides(dx, dy)).toBe(slides)
})
