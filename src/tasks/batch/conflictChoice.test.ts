import { expect, it } from 'vitest'
import type { OfferedMode, TaskPlan } from '../impact/plans'
import { carryConflictChoice, isConflictChoiceValid, makeConflictChoice } from './conflictChoice'

function planWith(
  token: string,
  conflictIds: readonly number[],
  modes: readonly OfferedMode[] = [],
): TaskPlan {
  const conflicts = conflictIds.map((scheduleId) => ({ scheduleId, adName: 'Lunch', startTime: '' }))
  return { token, deviceId: 5, conflicts, startAt: '', modes }
}
const queue = (enabled: boolean) => [{ value: 'queue', enabled }]
const choice = makeConflictChoice(planWith('old', [7, 3], queue(true)), 'queue')

it.each([
  ['the same plan', planWith('old', [3, 7], queue(true)), { isCarried: true, isValid: true }],
  [
    'a new plan with the same tasks',
    planWith('new', [3, 7], queue(true)),
    { isCarried: true, isValid: false },
  ],
  ['one more task', planWith('old', [3, 7, 9], queue(true)), { isCarried: false, isValid: false }],
  ['one task less', planWith('old', [3], queue(true)), { isCarried: false, isValid: false }],
  ['a way that is closed', planWith('old', [3, 7], queue(false)), { isCarried: false, isValid: false }],
  [
    'a way that is gone',
    planWith('old', [3, 7], [{ value: 'replace', enabled: true }]),
    { isCarried: false, isValid: false },
  ],
  ['nothing in the way', planWith('old', []), { isCarried: false, isValid: false }],
  ['no plan', null, { isCarried: false, isValid: false }],
])('holds a choice against %s', (_, plan, { isCarried, isValid }) => {
  expect(carryConflictChoice(choice, plan)).toEqual(isCarried ? { ...choice, token: plan?.token } : undefined)
  expect(isConflictChoiceValid(choice, plan)).toBe(isValid)
})
