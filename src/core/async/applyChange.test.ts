import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { applyChange } from './applyChange'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const lost = new ApiError('', { isTransportError: true })
const refusal = (message = '') => new ApiError(message, { code: 409 })
const never = new Promise<boolean>(() => {})

it.each<[string, unknown, (Promise<boolean> | boolean | Error)[], true | string]>([
  ['an answer that was lost', lost, [true], true],
  ['a request that came late', lost, [false, true], true],
  ['a signal that is back soon', lost, [lost, true], true],
  ['a repeat that is refused because the first try got through', refusal('Has ended.'), [true], true],
  ['a refusal', refusal('Has ended.'), [false], 'Has ended.'],
  ['a refusal without words', refusal(), [lost], 'Not stopped.'],
  ['a refusal in a code of its own', new ApiError('Has ended.', { code: 1003 }), [false], 'Has ended.'],
  ['a request that may be lost', lost, [false, false], t('common.unconfirmed')],
  ['a reading that hangs', lost, [never], t('common.unconfirmed')],
])('tells %s by what stands there', async (_, failure, looks, outcome) => {
  const isDone = vi.fn(async () => {
    const seen = looks[isDone.mock.calls.length - 1]
    if (seen instanceof Error || seen === undefined) throw seen
    return seen
  })
  const applied = applyChange({ send: () => Promise.reject(failure), isDone, refused: 'Not stopped.' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await applied).toBe(outcome)
  expect(isDone).toHaveBeenCalledTimes(looks.length)
})
