import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { formErrorFrom, refusalDetails, retryAfterOf, tooFrequentError } from './formError'

const refused = (code: number, data: unknown = null, message = '') => new ApiError(message, { code, data })

it.each([
  [{ retryAfterSeconds: 12.2 }, 13],
  [{ retryAfterSeconds: 0 }, 60],
  [{ retryAfterSeconds: 'soon' }, 60],
  [null, 60],
])('a repeat refused with %o waits %i s', (data, wait) => {
  expect(retryAfterOf(refused(429, data))).toBe(wait)
  expect(retryAfterOf(refused(400, data))).toBe(0)
})

it('tells waits above a minute in minutes', () => {
  expect(tooFrequentError('login.tooFrequent', 60)).toEqual({ key: 'login.tooFrequent', params: { n: 60 } })
  expect(tooFrequentError('login.tooFrequent', 61)).toEqual({ key: 'login.tooFrequentMin', params: { n: 2 } })
})

const transport = (status?: number, body?: unknown) =>
  new ApiError('ECONNABORTED', {
    isTransportError: true,
    response: status ? { status, data: body } : undefined,
  })

it.each([
  ["the service's words", refused(400, null, 'Wrong password.'), { text: 'Wrong password.' }],
  ['its words with an HTTP error', transport(400, { message: 'No.' }), { text: 'No.' }],
  ['an answer without words', transport(502, '<html>'), { key: 'fallback' }],
  ['no answer', transport(), { key: 'login.networkFailed' }],
  ['a fault of the app itself', new Error('Missing Google ID token'), { key: 'fallback' }],
])('a form shows %s', (_, error, shown) => {
  expect(formErrorFrom(error, 'fallback')).toEqual(shown)
})

it('reads details only from a refusal', () => {
  expect(refusalDetails(refused(400, { reason: 'locked' })).reason).toBe('locked')
  expect(refusalDetails(transport(400, { data: { reason: 'locked' } })).reason).toBeUndefined()
})
