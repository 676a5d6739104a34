import { expect, it } from 'vitest'
import { adConflictReason, ApiError, isClientError, isNonRetryableError, serviceErrorText } from './errors'

it.each([
  [{ code: 404 }, true, true],
  [{ code: 408 }, false, false],
  [{ code: 2002 }, false, true],
  [{ code: 'ERR_NETWORK' }, false, false],
  [{ isTransportError: true, response: { status: 404 } }, true, true],
  [{ isTransportError: true }, false, false],
  ['text', false, false],
])('%o: client error %s, final %s', (error, client, final) => {
  expect([isClientError(error), isNonRetryableError(error)]).toEqual([client, final])
})

it('takes a conflict only from a 409', () => {
  expect(adConflictReason({ code: 409, data: { reason: 'edit_conflict' } })).toBe('edit_conflict')
  expect(adConflictReason({ code: 400, data: { reason: 'edit_conflict' } })).toBe('')
})

const transport = (response?: { status: number; data: unknown }) =>
  new ApiError('Failed to fetch', { isTransportError: true, response })

it.each([
  ['a refusal', new ApiError('Taken', { code: 409 }), 'Taken'],
  ['an envelope', { code: 409, message: 'Taken', data: null }, 'Taken'],
  ['an HTTP error with words', transport({ status: 400, data: { message: 'No.' } }), 'No.'],
  ['a gateway', transport({ status: 502, data: '<html>' }), ''],
  ['no answer', transport(), ''],
  ['a full storage', new DOMException('The quota has been exceeded.', 'QuotaExceededError'), ''],
  ['a camera or a place refused by the phone', { code: 1, message: 'User denied Geolocation' }, ''],
  ['a fault of the app', Object.assign(new Error('Missing ID'), { code: 5, data: null }), ''],
])('%s has only the words of the service', (_, error, words) => {
  expect(serviceErrorText(error)).toBe(words)
})
