/*
 * Runs the update check against a stubbed request and a clock that moves only by hand, and reads
 * the outcome from the return value and the shared refs. Those refs belong to the module and
 * outlast a test, so the offer and the busy flag are reset before each one. The mark that the
 * checks have started cannot be reset from here, which is why a single test calls
 * `startUpdateChecks`.
 */
import { afterEach, beforeEach, expect, test, vi, type MockInstance } from 'vitest'
import * as calls from '@/app-update/api'
import * as app from '@/core/platform/appInfo'
import * as plugin from '@/core/platform/updatePlugin'
import {
  checkAppUpdate,
  dismissUpdateOffer,
  lastUpdateCheck,
  startUpdateChecks,
  updateBusy,
  updateChecking,
  updateOffer,
} from './checks'

const HOUR = 60 * 60 * 1000
const latest = {
  versionCode: 11300,
  versionName: '1.13.0',
  size: 18_400_000,
  sha256: 'ab'.repeat(32),
  packageName: 'com.example.sovella',
  downloadUrl: 'https://downloads.example.com/sovella.apk',
}

let ask: MockInstance<typeof calls.getAppUpdate>
const answer = (data: object) => ask.mockResolvedValue({ code: 0, message: '', data })

beforeEach(() => {
  // Only `Date` is faked: promises and the polling of `vi.waitFor` still run in real time.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-23T09:00:00Z') })
  vi.spyOn(plugin, 'hasUpdatePlugin').mockReturnValue(true)
  ask = vi.spyOn(calls, 'getAppUpdate')
  answer({ hasUpdate: true, latest })
  updateOffer.value = null
  updateBusy.value = false
})
afterEach(() => {
  vi.useRealTimers()
})

test('"Later" holds for a day, except for who asks by hand or must update', async () => {
  expect(await checkAppUpdate()).toBe('available')
  dismissUpdateOffer()
  vi.advanceTimersByTime(2 * HOUR)
  // 22 of the 24 hours are left, so the release is reported but not offered.
  expect([await checkAppUpdate(), updateOffer.value]).toEqual(['available', null])
  await checkAppUpdate({ manual: true })
  expect(updateOffer.value?.release.versionCode).toBe(11300)

  dismissUpdateOffer()
  answer({ hasUpdate: true, force: true, latest })
  await checkAppUpdate()
  dismissUpdateOffer()
  expect(updateOffer.value?.force).toBe(true)

  updateOffer.value = null
  answer({ hasUpdate: true, latest })
  // The last "Later" that counted came at the same clock time, so exactly 0 ms are left, and the
  // snooze needs more than 0.
  vi.advanceTimersByTime(24 * HOUR)
  await checkAppUpdate()
  expect(updateOffer.value).toMatchObject({ force: false })
})

test('a day that ends too far ahead does not count', async () => {
  // 48 hours left is more than a snooze can last, so the record is ignored.
  const until = Date.now() + 48 * HOUR
  localStorage.setItem('app_update_snooze', JSON.stringify({ versionCode: 11300, until }))
  await checkAppUpdate()
  expect(updateOffer.value).not.toBeNull()
})

test('while a package loads, the offer can only become required', async () => {
  await checkAppUpdate()
  updateBusy.value = true
  answer({ hasUpdate: false })
  expect(await checkAppUpdate()).toBe('none')
  // Another version code makes it another release, which may not replace the one being loaded. The
  // same code and checksum below only raise `force`.
  answer({ hasUpdate: true, force: true, latest: { ...latest, versionCode: 11400 } })
  await checkAppUpdate()
  expect(updateOffer.value).toMatchObject({ force: false, release: { versionCode: 11300 } })
  answer({ hasUpdate: true, force: true, latest })
  await checkAppUpdate()
  expect(updateOffer.value).toMatchObject({ force: true, release: { versionCode: 11300 } })

  updateBusy.value = false
  answer({ hasUpdate: false })
  await checkAppUpdate()
  expect([updateOffer.value, lastUpdateCheck.value]).toEqual([null, null])
})

test('checks at the same time ask once, and a failure is quiet', async () => {
  ask.mockRejectedValue(new Error('offline'))
  // Both calls run up to their first `await` at once, so the second finds the promise of the first
  // and shares its failure.
  const both = Promise.all([checkAppUpdate(), checkAppUpdate({ manual: true })])
  expect(updateChecking.value).toBe(true)
  expect(await both).toEqual(['failed', 'failed'])
  expect([ask.mock.calls, updateChecking.value]).toEqual([[[0, 11200]], false])

  vi.spyOn(plugin, 'hasUpdatePlugin').mockReturnValue(false)
  expect(await checkAppUpdate({ manual: true })).toBe('unsupported')
})

test('coming back to the app looks again after an hour', async () => {
  let comeBack = () => {}
  // The stub has to return a promise, because `startUpdateChecks` calls `catch` on it.
  vi.spyOn(app, 'onAppResume').mockImplementation(async (callback) => void (comeBack = callback))
  startUpdateChecks()
  startUpdateChecks()
  await vi.waitFor(() => expect(updateOffer.value).not.toBeNull())
  comeBack()
  // The clock has not moved since the answer, so coming back asks nothing. After exactly one hour
  // it does, as the limit itself counts.
  expect(ask).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(HOUR)
  comeBack()
  expect(ask).toHaveBeenCalledTimes(2)
})
