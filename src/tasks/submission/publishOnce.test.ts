import { beforeEach, expect, it, vi, type MockInstance } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { lastChange, type PendingChange } from './pendingChange'
import { publishOnce } from './publishOnce'
import { readRefusal } from './refusal'

const change: PendingChange = {
  kind: 'task',
  deviceId: 5,
  scheduleId: 8,
  adId: 3,
  returnTo: '/',
  legacyKey: '',
  review: false,
  body: { requestId: 'r1' },
}
let post: MockInstance<typeof apiClient.post>
beforeEach(() => {
  post = vi.spyOn(apiClient, 'post')
})
const refuse = (code: number, data: object = {}) =>
  post.mockRejectedValueOnce(new ApiError('Sorry.', { code, data }))
const publish = (changes: Partial<PendingChange> = {}) =>
  publishOnce(lastChange(1, { deviceId: 5 })).submit({ ...change, ...changes })

it.each([
  [{ kind: 'task' }, '/devices/5/tasks'],
  [{ kind: 'insert' }, '/schedules/8/insert'],
  [{ kind: 'publish' }, '/ads/3/publish'],
] as const)('sends %j', async (changes, path) => {
  post.mockResolvedValue({ code: 0, message: '', data: {} })
  await publish(changes)
  expect(post.mock.lastCall?.slice(0, 2)).toEqual([path, { requestId: 'r1', reviewAware: true }])
})

it.each([
  [
    { review: { id: 7, state: 'manual' }, operationId: 'op' },
    { kind: 'review', reviewId: 7, state: 'manual' },
  ],
  [
    { review: { id: 0, state: '' }, operationId: 'op' },
    { kind: 'changed', operationId: 'op' },
  ],
  [{ schedule: { id: 5 } }, { kind: 'made', scheduleId: 5 }],
  [null, { kind: 'made', scheduleId: 0 }],
])('reads the answer %j', async (data, answer) => {
  post.mockResolvedValue({ code: 0, message: '', data })
  expect(await publish()).toMatchObject({ kind: 'done', answer })
})

it('finds the review that already holds the same', async () => {
  refuse(409, { errorCode: 'publish_review_duplicate', reviewId: '12' })
  expect(await publish()).toMatchObject({ kind: 'done', answer: { kind: 'duplicate', reviewId: 12 } })
})

it.each([
  [409, { errorCode: 'publish_review_duplicate' }, 'refused'],
  [409, { errorCode: 'publish_review_stale' }, 'refused'],
  [409, { errorCode: 'device_store_changed' }, 'moved'],
  [409, {}, 'stale'],
  [404, {}, 'gone'],
  [422, {}, 'refused'],
])('takes refusal %i with %j for what it is', async (code, data, kind) => {
  refuse(code, data)
  const outcome = await publish()
  expect(outcome.kind === 'refused' && readRefusal(outcome.error)).toEqual({ kind, text: 'Sorry.' })
})
