import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useCodeCountdown } from './useCodeCountdown'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('counts down to the next code, goes on to the end of the sent one, and then rests', () => {
  const onExpire = vi.fn()
  const { countdown, resendIn, expireIn } = useCodeCountdown(onExpire)
  resendIn(30)
  expireIn(900)
  vi.advanceTimersByTime(10_000)
  expect(countdown.value).toBe(20)
  vi.advanceTimersByTime(889_000)
  expect([countdown.value, onExpire.mock.calls.length]).toEqual([0, 0])
  vi.advanceTimersByTime(5_000)
  expect([onExpire.mock.calls.length, vi.getTimerCount()]).toEqual([1, 0])
})

it('is right again at once after a time in which no timer ran', () => {
  const { countdown, resendIn } = useCodeCountdown(() => {})
  resendIn(60)
  vi.setSystemTime(Date.now() + 45_000)
  vi.advanceTimersByTime(1000)
  expect(countdown.value).toBe(14)
})

it('lets a new code be asked for when the service names no wait', () => {
  const { countdown, resendIn } = useCodeCountdown(() => {})
  resendIn(undefined)
  expect([countdown.value, vi.getTimerCount()]).toEqual([0, 0])
})
