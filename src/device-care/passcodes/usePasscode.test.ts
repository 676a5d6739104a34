import { flushPromises, mount } from '@vue/test-utils'
import { showToast } from 'vant'
import { h } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { signInAs } from '@/core/stores/signInAs'
import { getSettingsLock, updateSettingsLock } from './api'
import type { SettingsLock } from './settingsLock'
import { usePasscode } from './usePasscode'

vi.mock('./api')
vi.mock('@/devices/api', () => ({ getDevice: () => Promise.reject(new Error()) }))
vi.mock('vant', async (load) => ({ ...(await load<object>()), showToast: vi.fn() }))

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
const lost = new ApiError('', { isTransportError: true })

beforeEach(() => {
  signInAs(1)
  vi.spyOn(useContextStore(), 'loadStores').mockResolvedValue([])
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

it.each([
  ['the same passcode', '445566', false],
  ['another passcode', '778899', true],
])('after two tries without an answer, the second with %s', async (_, second, isEither) => {
  vi.mocked(showToast).mockClear()
  vi.mocked(getSettingsLock).mockResolvedValue(answer(lock))
  vi.mocked(updateSettingsLock).mockRejectedValue(lost)
  const pages: ReturnType<typeof usePasscode>[] = []
  const app = mount({ setup: () => (pages.push(usePasscode(22)), () => h('p')) })
  await flushPromises()
  const [page] = pages
  if (!page) throw new Error('no page')

  for (const passcode of ['445566', second]) {
    page.typed.new = page.typed.confirm = passcode
    page.save()
    await flushPromises()
  }
  vi.mocked(getSettingsLock).mockResolvedValue(answer(arrived))
  await vi.advanceTimersByTimeAsync(5000)
  expect([page.isEither.value, page.isDirty.value]).toEqual([isEither, false])
  expect(vi.mocked(showToast).mock.calls).toEqual(isEither ? [] : [[t('lock.submitted')]])
  app.unmount()
})
