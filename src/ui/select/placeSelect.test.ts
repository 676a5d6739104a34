/*
 * Runs the placement of a select's panel as plain arithmetic: boxes go in, coordinates come out.
 * `measures` is the ordinary case, and each row of the table changes only what it is about.
 * `selectBounds` has a test of its own, because the table builds on its results.
 */
import { expect, test } from 'vitest'
import { placeSelect, selectBounds, type Box, type SelectMeasures } from './placeSelect'

const box = (left: number, top: number, width: number, height: number): Box => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
})
const phone = box(0, 0, 390, 800)
const measures: SelectMeasures = {
  trigger: box(16, 100, 358, 44),
  bounds: selectBounds(phone, phone),
  minWidth: 0,
  height: 294,
  isRtl: false,
}

// Only the fields a row names are compared. In the last row the bounds run from 8 to 182: 60 px
// are left below and 54 above, so the panel gets its least height of 120 and moves up to 182 - 120
// = 62.
test.each<[string, Partial<SelectMeasures>, object]>([
  ['below, as wide as its trigger', {}, { top: 152, left: 16, width: 358, maxHeight: 640, up: false }],
  ['wider than a short trigger', { trigger: box(16, 100, 100, 44) }, { left: 16, width: 240 }],
  ['as wide as asked for', { trigger: box(16, 100, 100, 44), minWidth: 300 }, { width: 300 }],
  ['no wider than the screen', { minWidth: 500 }, { left: 8, width: 374 }],
  [
    'at the right edge of its trigger in Arabic',
    { trigger: box(274, 100, 100, 44), isRtl: true },
    { left: 134, width: 240 },
  ],
  [
    'above where there is more room',
    { trigger: box(16, 700, 358, 44) },
    { top: 692, maxHeight: 684, up: true },
  ],
  [
    'below when its few rows fit there',
    { trigger: box(16, 600, 358, 44), height: 90 },
    { top: 652, up: false },
  ],
  [
    'above the keyboard that covers its trigger',
    { trigger: box(16, 700, 358, 44), bounds: selectBounds(box(0, 0, 390, 460), phone) },
    { top: 452, maxHeight: 444, up: true },
  ],
  [
    'over its trigger when there is no room beside it',
    { trigger: box(16, 70, 358, 44), bounds: selectBounds(box(0, 0, 844, 190), phone) },
    { top: 62, maxHeight: 120, up: false },
  ],
])('a panel opens %s', (_, differences, placement) => {
  expect(placeSelect({ ...measures, ...differences })).toMatchObject(placement)
})

test('a panel keeps to the sheet around it and to what the keyboard leaves of the window', () => {
  const view = box(0, 40, 1024, 400)
  expect(selectBounds(view, { left: 232, right: 792 })).toEqual({
    left: 240,
    right: 784,
    top: 48,
    bottom: 432,
  })
  // Surroundings without width are ignored; otherwise the right edge would be 0 - 8 = -8.
  expect(selectBounds(view, { left: 0, right: 0 })).toEqual({ left: 8, right: 1016, top: 48, bottom: 432 })
})
