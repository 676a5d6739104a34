/*
 * Checks that a chosen orientation beats the resolution, and that a square, incomplete or
 * non-numeric resolution, or no device at all, ends in the plain monitor icon.
 */
import { expect, it } from 'vitest'
import { deviceKindIcon, deviceOrientation } from './deviceScreen'

it.each([
  [{ orientation: 'landscape', screenResolution: '1080x1920' }, 'device-landscape'],
  [{ orientation: '', screenResolution: '1080 × 1920' }, 'device-portrait'],
  [{ screenResolution: '1920X1080' }, 'device-landscape'],
  [{ screenResolution: '1080*1080' }, 'monitor'],
  [{ screenResolution: '1080' }, 'monitor'],
  [{ screenResolution: 'wide x 1080' }, 'monitor'],
  [undefined, 'monitor'],
] as const)('draws %j as %s', (device, icon) => {
  expect(deviceKindIcon(deviceOrientation(device))).toBe(icon)
})
