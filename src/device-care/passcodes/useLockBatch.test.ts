import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { getSettingsLock, updateSettingsLock } from './api'
import type { SettingsLock } from './settingsLock'
import { useLockBatch } from './useLockBatch'

vi.mock('./api')

const lock: SettingsLock = {
  deviceId: 22,
  revision: 4,
  enabled: false,
  supported: true,
  pending: null,
  lockedUntil: null,
  online: true,
}
const arrived: SettingsLock = { ...lock, revision: 5, pending: { enabled: true, source: 'merchant' } }
const answer = (data: SettingsLock) => ({ code: 0, message: '', data })
const noAnswer = new ApiError('', { isTransportError: true })
const refusal = (errorCode: string, more = {}) =>
  new ApiError('', { code: 409, data: { errorCode, ...more } })

const scope = effectScope()
function open(state = lock, ids = [22]) {
  const rows = ids.map((id) => ({ id, device: { id, name: '', uniqueCode: '', status: 'online' }, state }))
  const batch = scope.run(() => useLockBatch(rows, vi.fn()))
  if (!batch) throw new Error('The scope has ended')
  batch.typed.new = batch.typed.confirm = '445566'
  return batch
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each<[string, () => void, string, number]>([
  ['arrived', () => vi.mocked(getSettingsLock).mockResolvedValue(answer(arrived)), 'done', 1],
  ['has not arrived', () => vi.mocked(getSettingsLock).mockResolvedValue(answer(lock)), 'done', 2],
  [
    'arrives just before the second',
    () => {
      vi.mocked(getSettingsLock).mockResolvedValueOnce(answer(lock)).mockResolvedValue(answer(arrived))
      vi.mocked(updateSettingsLock).mockRejectedValueOnce(refusal('settings_pending'))
    },
    'done',
    2,
  ],
  [
    'met another change',
    () => vi.mocked(getSettingsLock).mockResolvedValue(answer({ ...lock, revision: 6 })),
    'blocked',
    1,
  ],
  ['stays unknown', () => vi.mocked(getSettingsLock).mockRejectedValue(noAnswer), 'unknown', 1],
])('a first try without an answer %s', async (_, prepare, state, calls) => {
  vi.mocked(updateSettingsLock).mockReset().mockRejectedValueOnce(noAnswer)
  vi.mocked(getSettingsLock).mockReset().mockRejectedValue(noAnswer)
  const batch = open()
  const submitting = batch.submit()
  await vi.advanceTimersByTimeAsync(3000)
  await submitting
  expect(batch.items[0]?.state).toBe('unknown')

  prepare()
  vi.mocked(updateSettingsLock).mockResolvedValue(answer(arrived))
  await batch.submit()
  expect(batch.items[0]?.state).toBe(state)
  expect(updateSettingsLock).toHaveBeenCalledTimes(calls)
})

it.each([
  ['no answer', noAnswer, 'done'],
  ['a refusal', refusal('settings_changed'), 'blocked'],
])('takes a new passcode that stands there after %s for its own, or not', async (_, failure, state) => {
  vi.mocked(updateSettingsLock).mockReset().mockRejectedValue(failure)
  vi.mocked(getSettingsLock).mockReset().mockResolvedValue(answer(arrived))
  const batch = open()
  await batch.submit()
  expect(batch.items[0]?.state).toBe(state)
})

it('holds nobody longer for many displays without a signal than for one', async () => {
  vi.mocked(updateSettingsLock).mockReset().mockRejectedValue(noAnswer)
  vi.mocked(getSettingsLock).mockReset().mockRejectedValue(noAnswer)
  const batch = open(lock, [22, 23, 24])
  void batch.submit()
  await vi.advanceTimersByTimeAsync(3000)
  expect(batch.phase.value).toBe('partial')
  expect(batch.items.map(({ state }) => state)).toEqual(['unknown', 'unknown', 'unknown'])
})

it('sends to a display that was locked out once that is over', async () => {
  const lockedUntil = new Date(Date.now() + 60_000).toISOString()
  const batch = open({ ...lock, enabled: true, lockedUntil })
  expect(batch.sendable.value).toEqual([])
  await vi.advanceTimersByTimeAsync(60_500)
  expect(batch.sendable.value).toHaveLength(1)
})
