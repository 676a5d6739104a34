import { expect, it } from 'vitest'
import { applyColorTone } from './colorTone'

it.each([
  ['mono', [141, 141, 141], [128, 128, 128], [255, 255, 255]],
  ['warm', [132, 159, 174], [148, 138, 121], [255, 255, 240]],
  ['bright', [107, 171, 235], [146, 146, 146], [255, 255, 255]],
  ['none', [100, 150, 200], [128, 128, 128], [255, 255, 255]],
] as const)('repaints a picture in %s, seen through as before', (tone, blue, grey, white) => {
  const pixels = Uint8ClampedArray.of(100, 150, 200, 0, 128, 128, 128, 90, 255, 255, 255, 255, 0, 0, 0, 255)
  applyColorTone(pixels, tone)
  expect([...pixels]).toEqual([...blue, 0, ...grey, 90, ...white, 255, 0, 0, 0, 255])
})
