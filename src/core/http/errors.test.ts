import { expect, it } from 'vitest'
import { adConflictReason, isClientError, isNonRetryableError } from './errors'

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
