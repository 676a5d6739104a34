/*
 * Checks that a reached stage counts, but the awaited registration does not.
 */
import { expect, it } from 'vitest'
import { stagesDone } from './stages'

it('counts what lies behind a display on its way to the service', () => {
  expect(([null, 'sent', 'cloud', 'register'] as const).map(stagesDone)).toEqual([0, 1, 4, 4])
})
