import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { readUnbindCheck, readUnbindCheckFailure } from './unbindRules'

const httpError = (status: number, errorCode?: string) =>
  new ApiError('', {
    isTransportError: true,
    response: { status, data: { code: status, data: { errorCode } } },
  })

it('lets only a clear no stand in the way of unbinding', () => {
  expect(readUnbindCheck({ canUnbind: false, active: 1 })).toEqual({ block: { active: 1, scheduled: 0 } })
  expect(readUnbindCheck({ active: 1, offlineStopPending: 2 })).toEqual({ owedStops: 2 })
  expect(readUnbindCheck(null)).toEqual({ owedStops: 0 })
})

it.each([
  ['a service without the check', httpError(404), { owedStops: 0 }],
  ['a display that is gone', httpError(404, 'device_not_found'), 'gone'],
  ['any other failure', httpError(500), 'unknown'],
  ['no answer', new ApiError('', { isTransportError: true }), 'unknown'],
])('tells %s from the rest', (_, error, verdict) => {
  expect(readUnbindCheckFailure(error)).toEqual(verdict)
})
