/*
 * Checks view arithmetic by where canvas points land on the stage, and picture cuts by their
 * numbers. In the shared fitted view the width decides: 350 / 1080 is less than 640 / 1920, which
 * leaves exactly the padding of 20 at the left.
 */
import { expect, it } from 'vitest'
import { pictureCut } from './pictureCut'
import { fittedView, heldView, pinchedView, viewOfBox, zoomedView, type Fingers, type View } from './view'

const page = { width: 1080, height: 1920 }
const stage = { width: 390, height: 680 }
const fitted = fittedView(page, stage, 20)
const shownAt = ({ scale, x, y }: View, point: { x: number; y: number }) => ({
  x: point.x * scale + x,
  y: point.y * scale + y,
})

it('shows the whole canvas in the middle of the stage', () => {
  expect(shownAt(fitted, { x: 540, y: 960 })).toEqual({ x: 195, y: 340 })
  expect(shownAt(fitted, { x: 0, y: 960 }).x).toBeCloseTo(20)
})

it('keeps what lies between two fingers there while they spread', () => {
  const from: Fingers = [
    { x: 150, y: 300 },
    { x: 250, y: 300 },
  ]
  const to: Fingers = [
    { x: 100, y: 340 },
    { x: 300, y: 340 },
  ]
  const pinched = pinchedView(fitted, from, to)
  expect(pinched.scale).toBeCloseTo(2 * fitted.scale)
  // The canvas point under the fingers' first middle, (200, 300), found by undoing `shownAt`. The
  // spread doubles from 100 to 200 while the middle moves down by 40.
  const between = { x: (200 - fitted.x) / fitted.scale, y: (300 - fitted.y) / fitted.scale }
  expect(shownAt(pinched, between).x).toBeCloseTo(200)
  expect(shownAt(pinched, between).y).toBeCloseTo(340)
})

it('lets the canvas neither leave the stage nor get lost in size', () => {
  const near = zoomedView(fitted, { x: 195, y: 340 }, 3)
  const pushedOut = heldView({ ...near, x: 5000, y: -5000 }, page, stage, 20)
  // At three times the fitted scale the canvas overflows both ways, so its left and bottom edges
  // stop at the padding: 20, and 680 - 20 = 660.
  expect(shownAt(pushedOut, { x: 0, y: 1920 })).toEqual({ x: 20, y: 660 })
  expect(heldView(zoomedView(fitted, { x: 0, y: 0 }, 100), page, stage, 20).scale).toBeCloseTo(
    fitted.scale * 8,
  )
  // The scale is raised to 0.4 of the fitted one; the canvas then fits both ways and is centred,
  // whatever x was.
  expect(shownAt(heldView({ ...fitted, x: 300, scale: 0.001 }, page, stage, 20), { x: 540, y: 960 })).toEqual(
    {
      x: 195,
      y: 340,
    },
  )
})

it('keeps a text readable in what the keyboard leaves of the stage', () => {
  const low = { width: 390, height: 260 }
  const view = viewOfBox({ x: 87, y: 900, width: 907, height: 200 }, page, low, 20)
  // The width sets the scale, though the whole canvas no longer fits in height. The box's middle,
  // 900 + 100 = 1000, lands at half of 260.
  expect(view.scale).toBeCloseTo(350 / 1080)
  expect(shownAt(view, { x: 540, y: 1000 })).toEqual({ x: 195, y: 130 })
})

const box = { width: 500, height: 500, zoom: 1, panX: 50, panY: 50 }
const wide = { width: 2000, height: 1000 }

// Filling takes the larger scale, 500 / 1000 = 0.5: the picture is drawn 1000 wide, 250 hang over
// at each side, and 250 / 0.5 = 500 is where the cut starts.
it.each([
  ['filled', { ...box, fit: 'cover' }, [500, 0, 1000, 1000], [0, 0, 500, 500]],
  ['whole', { ...box, fit: 'contain' }, [0, 0, 2000, 1000], [0, 125, 500, 250]],
  ['stretched', { ...box, fit: 'stretch' }, [0, 0, 2000, 1000], [0, 0, 500, 500]],
  [
    'enlarged at the left edge',
    { ...box, fit: 'cover', zoom: 2, panX: 0 },
    [0, 250, 500, 500],
    [0, 0, 500, 500],
  ],
] as const)('shows a wide picture %s', (_, frame, from, to) => {
  const cut = pictureCut(frame, wide)
  const numbers = ({ x, y, width, height }: (typeof cut)['from']) => [x, y, width, height]
  expect([numbers(cut.from), numbers(cut.to)]).toEqual([from, to])
})
