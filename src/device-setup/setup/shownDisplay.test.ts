/*
 * Pins both edges of `signalText`: -55 and -68 still get the better word.
 */
import { expect, it } from 'vitest'
import { signalText } from './shownDisplay'

it('words a signal by its strength', () => {
  expect([-55, -56, -68, -69].map(signalText)).toEqual([
    'net.signalStrong',
    'net.signalGood',
    'net.signalGood',
    'net.signalWeak',
  ])
})
