/*
 * Compares ratios with their orientation; squares and texts without a colon give an empty one.
 */
import { expect, it } from 'vitest'
import { ratioOrientation } from './orientation'

it('reads how a work lies from its ratio', () => {
  expect(['16:9', '9:16', '1.5:1', '1:1', '16/9', '', undefined].map(ratioOrientation)).toEqual([
    ...['landscape', 'portrait', 'landscape'],
    ...['', '', '', ''],
  ])
})
