import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { hasClientErrorCode, isChangeNotFound, submissionOutcome } from './outcome'

const answer = (data: object | null) => Promise.resolve({ code: 0, message: '', data: data ?? {} })
const refusal = (code: number, data: object = {}) => new ApiError('Sorry.', { code, data })
const noAnswer = new ApiError('', { isTransportError: true })
const notFoundPage = new ApiError('', { isTransportError: true, response: { status: 404, data: null } })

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
])('reads the answer %j', async (data, outcome) => {
  expect(await submissionOutcome(answer(data))).toEqual(outcome)
})

it.each([
  [refusal(409, { errorCode: 'publish_review_duplicate', reviewId: '12' }), 'duplicate'],
  [refusal(409, { errorCode: 'publish_review_duplicate' }), 'refused'],
  [refusal(409, { errorCode: 'publish_review_stale' }), 'refused'],
  [refusal(409, { errorCode: 'device_store_changed' }), 'moved'],
  [refusal(409), 'stale'],
  [refusal(404), 'gone'],
  [refusal(499), 'refused'],
  [refusal(399), 'unknown'],
  [refusal(500), 'unknown'],
  [refusal(2002), 'unknown'],
  [notFoundPage, 'unknown'],
  [noAnswer, 'unknown'],
  [new TypeError('no code'), 'unknown'],
])('takes failure %# for what it is', async (failure, kind) => {
  const outcome = await submissionOutcome(Promise.reject(failure))
  expect(outcome.kind).toBe(kind)
  expect(hasClientErrorCode(failure)).toBe(kind !== 'unknown')
})

it('knows a change that does not exist from anything else that is missing', () => {
  const failures = [refusal(404, { errorCode: 'change_not_found' }), refusal(404), notFoundPage]
  expect(failures.map(isChangeNotFound)).toEqual([true, false, false])
})
