import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { hasClientErrorCode, isChangeNotFound } from './refusal'

const refusal = (code: number, data: object = {}) => new ApiError('Sorry.', { code, data })
const notFoundPage = new ApiError('', { isTransportError: true, response: { status: 404, data: null } })

it('takes only an answer from 400 to 499 for a refusal', () => {
  const refusals = [400, 404, 409, 499].map((code) => refusal(code))
  const others = [refusal(399), refusal(500), refusal(2002), notFoundPage, new TypeError('no code')]
  expect(refusals.map(hasClientErrorCode)).toEqual([true, true, true, true])
  expect(others.map(hasClientErrorCode)).toEqual([false, false, false, false, false])
})

it('knows a change that does not exist from anything else that is missing', () => {
  const failures = [refusal(404, { errorCode: 'change_not_found' }), refusal(404), notFoundPage]
  expect(failures.map(isChangeNotFound)).toEqual([true, false, false])
})
