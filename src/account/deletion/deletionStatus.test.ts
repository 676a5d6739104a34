import { expect, it } from 'vitest'
import { isDue, readDeletionStatus, stepInstead, type DeletionStatus } from './deletionStatus'

const statusOf = (answer: object) =>
  readDeletionStatus({ method: 'email', status: 'none', ...answer }) as DeletionStatus

const fresh = { hasBegun: false, isProven: false }
const begun = { hasBegun: true, isProven: false }
const proven = { hasBegun: true, isProven: true }

it.each([
  ['deletion', 'none', fresh, null],
  ['deletion-verify', 'none', fresh, 'deletion'],
  ['deletion-verify', 'none', begun, null],
  ['deletion-confirm', 'none', fresh, 'deletion'],
  ['deletion-confirm', 'none', begun, 'deletion-verify'],
  ['deletion-confirm', 'none', proven, null],
  ['deletion-pending', 'none', proven, 'deletion'],
  ['deletion-result', 'none', fresh, null],
  ['deletion-confirm', 'pending', proven, 'deletion-pending'],
  ['deletion-result', 'pending', fresh, 'deletion-pending'],
  ['deletion-pending', 'pending', fresh, null],
] as const)('%s with a request that is %s and %o leads to %s', (step, status, owner, target) => {
  expect(stepInstead(step, statusOf({ status }), owner)).toBe(target)
})

it.each([
  ['the clock where the service says nothing', {}, true],
  ['the service’s word', { phase: 'waiting' }, false],
  ['the service’s word before the deadline', { phase: 'due', scheduledAt: '2027-01-01' }, true],
  ['no unreadable date', { scheduledAt: 'soon' }, false],
  ['no request that is none', { status: 'none' }, false],
])('is due by %s', (_, answer, due) => {
  const status = statusOf({ status: 'pending', scheduledAt: '2026-12-20', ...answer })
  expect(isDue(status, Date.parse('2026-12-23'))).toBe(due)
})

it('reads a request that can be taken back, however its owner is proven', () => {
  const lacking = { method: undefined }
  expect([readDeletionStatus({ ...lacking, status: 'pending' })?.isPending, statusOf(lacking)]).toEqual([
    true,
    null,
  ])
})

it('gives a week where the service names no other time', () => {
  expect([statusOf({}).coolingOffDays, statusOf({ coolingOffDays: 14 }).coolingOffDays]).toEqual([7, 14])
})
