import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import type { TaskPlan } from '../impact/plans'
import { batchRejectedTargets, batchTargetCategory, rejectedTargetAction } from './batchTargets'
import { makeConflictChoice } from './conflictChoice'

const free: TaskPlan = { token: 'a', deviceId: 5, conflicts: [], startAt: '' }
const taken: TaskPlan = {
  ...free,
  conflicts: [{ scheduleId: 3, adName: 'Lunch', startTime: '' }],
  modes: [{ value: 'replace', enabled: true }],
}
const decided = makeConflictChoice(taken, 'replace')
const earlier = { ...decided, token: 'b' }

it.each([
  [undefined, undefined, true, 'abnormal'],
  [{ status: 'store_changed', plan: free }, undefined, true, 'abnormal'],
  [{ status: 'ok', plan: null }, undefined, true, 'abnormal'],
  [{ status: 'ok', plan: taken }, undefined, false, 'conflict'],
  [{ status: 'ok', plan: taken }, earlier, true, 'conflict'],
  [{ status: 'ok', plan: taken }, decided, true, 'normal'],
  [{ status: 'ok', plan: free }, undefined, true, 'normal'],
  [{ status: 'ok', plan: free }, undefined, false, 'offline'],
])('sorts a display with the plan %j, the choice %j and online: %s', (target, choice, isOnline, category) => {
  expect(batchTargetCategory(target && { deviceId: 5, ...target }, choice, isOnline)).toBe(category)
})

it('reads which displays kept a batch from being made', () => {
  const refusal = (data: object) => new ApiError('', { code: 409, data })
  const targets = [{ deviceId: 1, status: 'store_changed' }, { deviceId: '2', status: 'ok' }, null]
  const rejected = batchRejectedTargets(refusal({ errorCode: 'batch_rejected', targets }))
  expect(rejected).toEqual([{ deviceId: 1, status: 'store_changed' }])
  expect(batchRejectedTargets(refusal({ errorCode: 'batch_rejected', targets: {} }))).toBeNull()
  expect(batchRejectedTargets(refusal({ targets }))).toBeNull()

  const statuses = ['store_changed', 'device_unavailable', 'plan_changed', 'resolution_required', 'ok', 'new']
  const actions = ['remove', 'remove', 'recheck', 'recheck', 'collateral', 'collateral']
  expect(statuses.map(rejectedTargetAction)).toEqual(actions)
})
