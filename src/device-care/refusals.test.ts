import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { maintenanceErrorCode, maintenanceErrorData } from './refusals'

const refusal = (data: unknown) => ({ code: 409, message: '', data })
const withStatus = (status: number, body: unknown) =>
  new ApiError('', { isTransportError: true, response: { status, data: body } })

it.each([
  ['a refusal with a status', withStatus(409, refusal({ errorCode: 'settings_locked' })), 'settings_locked'],
  [
    'the same within HTTP 200',
    ApiError.fromEnvelope(refusal({ errorCode: 'settings_locked' })),
    'settings_locked',
  ],
  ['a refusal without a code', withStatus(409, refusal({ errorCode: '' })), 'unknown'],
  ['an answer of somebody else', withStatus(502, '<html>'), 'unknown'],
  ['a broken connection', new ApiError('', { isTransportError: true }), 'network'],
  ['an answer that does not read', new ApiError('', { code: -1 }), 'network'],
  ['anything else', new Error('x'), 'network'],
])('reads the code of %s', (_, error, code) => {
  expect(maintenanceErrorCode(error)).toBe(code)
})

it('reads what a refusal tells beside its code, however it came', () => {
  const data = { errorCode: 'settings_locked', lockedUntil: '2026-12-24T10:00:00Z' }
  expect(maintenanceErrorData(withStatus(423, refusal(data)))).toEqual(data)
  expect(maintenanceErrorData(ApiError.fromEnvelope(refusal(data)))).toEqual(data)
  expect(maintenanceErrorData(new ApiError('', { isTransportError: true }))).toEqual({})
})
