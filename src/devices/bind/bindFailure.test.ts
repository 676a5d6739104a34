import { expect, test } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { bindFailureText, classifyBindError } from './bindFailure'

const refusal = (code: number, message = '') => ApiError.fromEnvelope({ code, message, data: null })
const httpError = (status: number, errorCode?: string, message = '') =>
  new ApiError('Request failed', {
    isTransportError: true,
    response: { status, data: { code: status, message, data: { errorCode } } },
  })

test.each([
  [refusal(403), 'quota_exceeded'],
  [refusal(400), 'invalid'],
  [refusal(409), 'failed'],
  [httpError(404, 'store_not_found'), 'store_unavailable'],
  [httpError(404, 'device_not_found'), 'code_changed'],
  [httpError(409, 'device_already_bound'), 'already_bound'],
  [httpError(400, 'invalid_binding'), 'invalid'],
  [httpError(403), 'failed'],
  [new ApiError('Network Error', { isTransportError: true }), 'failed'],
])('tells refusals apart (%#)', (error, kind) => {
  expect(classifyBindError(error)).toBe(kind)
})

test('repeats what the service says about an invalid binding, and no technical text', () => {
  const words = (error: ApiError) => bindFailureText('invalid', error)
  expect(words(refusal(400, 'Choose a shorter name.'))).toBe('Choose a shorter name.')
  expect(words(httpError(400, 'invalid_binding', 'Choose a shorter name.'))).toBe('Choose a shorter name.')
  expect(words(httpError(400, 'invalid_binding'))).toBe(t('dev.bindFailed'))
})
