/*
 * Checks that a page record lives in the current history entry beside other keys, and is read back
 * only for its owner.
 */
import { afterEach, expect, it } from 'vitest'
import { clearPageState, readPageState, writePageState } from './pageState'

afterEach(() => history.replaceState(null, ''))

it('keeps a page record in its history entry, for its user only', () => {
  history.replaceState({ back: '/' }, '')
  writePageState('deviceSchedule', 9, { day: 'monday' })
  expect(readPageState('deviceSchedule', 9)).toEqual({ day: 'monday', owner: 9 })
  expect(readPageState('deviceSchedule', 8)).toBeNull()
  clearPageState('deviceSchedule')
  // `back` survives, and the cleared record stays as null.
  expect(history.state).toEqual({ back: '/', deviceSchedule: null })
})
