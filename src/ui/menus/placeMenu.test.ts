/*
 * Runs `placeMenu` on one set of phone measures, of which each row replaces only what its case is
 * about. `toMatchObject` compares just the fields a row names, so the others may take any value.
 */
import { expect, test } from 'vitest'
import { placeMenu, type MenuMeasures } from './placeMenu'

const backButton = { left: 16, right: 60, top: 8, bottom: 52 }
const phone: MenuMeasures = {
  windowWidth: 390,
  windowHeight: 800,
  column: { left: 0, right: 390 },
  control: backButton,
  wantedWidth: 180,
  height: 104,
  isRtl: false,
}

// At the far edge the control's centre is 368, so the menu wants to start at 346 but is held at
// 382 − 180 = 202, and its arrow at 180 − 18 = 162. Near the bottom, 800 − 784 − 18 leaves −2
// below and 722 above, so it turns up.
test.each<[string, Partial<MenuMeasures>, object]>([
  ['below its control', {}, { top: 62, left: 16, width: 180, arrow: 22, maxHeight: 730, up: false }],
  [
    'mirrored in Arabic',
    { isRtl: true, control: { ...backButton, left: 330, right: 374 } },
    { left: 194, arrow: 158 },
  ],
  [
    'inside the window at its far edge',
    { control: { ...backButton, left: 346, right: 390 } },
    { left: 202, arrow: 162 },
  ],
  [
    'above a control near the bottom',
    { control: { ...backButton, top: 740, bottom: 784 } },
    { top: 626, maxHeight: 722, up: true },
  ],
  [
    'no higher than the window, with a list that scrolls',
    { control: { ...backButton, top: 740, bottom: 784 }, height: 2000 },
    { top: 8, maxHeight: 722, up: true },
  ],
  [
    'with two items in sight where there is no room at all',
    { windowHeight: 140, control: { ...backButton, top: 40, bottom: 84 } },
    { top: 94, maxHeight: 104, up: false },
  ],
  [
    'in sight of who has scrolled its control away',
    { control: { ...backButton, top: -300, bottom: -256 } },
    { top: 10, maxHeight: 782, up: false },
  ],
  ['wide enough to read in a narrow column', { column: { left: 0, right: 100 } }, { width: 120 }],
  ['in the corner without a control', { control: null }, { top: 60, left: 8, arrow: 22 }],
])('a menu stands %s', (_, measures, placement) => {
  // The spread is shallow: a row's `control` replaces the whole object, hence `...backButton` in
  // the rows.
  expect(placeMenu({ ...phone, ...measures })).toMatchObject(placement)
})
