import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { showToast } from 'vant'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { updateNotificationPrefs } from '@/notices/api'
import { useNotificationPrefs } from './useNotificationPrefs'

vi.mock('@/notices/api', { spy: true })
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
enableAutoUnmount(afterEach)

const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const allOn = { creation: true, publishing: true, device: true, service: true, marketing: true }
const httpFailure = (status: number) =>
  new ApiError('', { isTransportError: true, response: { status, data: null } })

beforeEach(() => {
  signInAs(1)
  vi.spyOn(apiClient, 'get').mockImplementation(async () => answer({ ...allOn }))
  vi.mocked(updateNotificationPrefs).mockClear()
  vi.mocked(showToast).mockClear()
})

async function openPrefs() {
  const made: ReturnType<typeof useNotificationPrefs>[] = []
  mount({ setup: () => (made.push(useNotificationPrefs()), () => h('p')) })
  const [prefs] = made
  if (!prefs) throw new Error('not mounted')
  await vi.waitFor(() => expect(prefs.view.value).not.toBe('loading'))
  return prefs
}

it.each([
  ['all five', () => Promise.resolve(answer({ ...allOn, more: 1 })), 'ready'],
  ['four of them', () => Promise.resolve(answer({ ...allOn, marketing: undefined })), 'unsupported'],
  ['code 404', () => Promise.reject(new ApiError('', { code: 404 })), 'unsupported'],
  ['HTTP 404', () => Promise.reject(httpFailure(404)), 'unsupported'],
  ['HTTP 500', () => Promise.reject(httpFailure(500)), 'failed'],
])('a service that answers %s', async (_, reply, view) => {
  vi.mocked(apiClient.get).mockImplementation(reply)
  expect((await openPrefs()).view.value).toBe(view)
})

it('shows what the service keeps, also where that differs from what was sent', async () => {
  const { toggle, wanted } = await openPrefs()
  vi.spyOn(apiClient, 'put').mockResolvedValue(answer({ ...allOn, device: false }))
  const turning = toggle('marketing')
  expect(wanted.value.marketing).toBe(false)
  void toggle('marketing')
  await turning
  expect(vi.mocked(updateNotificationPrefs).mock.calls).toEqual([[{ marketing: false }, { silent: true }]])
  expect(wanted.value).toEqual(allOn)
  expect(showToast).toHaveBeenCalledWith('Saved')
})

it.each([
  ['Closed for today', 'Closed for today'],
  ['', 'Not saved. The switch has been restored. Please try again later.'],
])('turns a switch back when it was refused with "%s"', async (message, words) => {
  const { toggle, wanted, saving, error } = await openPrefs()
  vi.spyOn(apiClient, 'put').mockRejectedValue(new ApiError(message, { code: 409 }))
  await toggle('device')
  expect([wanted.value, saving.value.device, error.value]).toEqual([allOn, false, words])
  expect(showToast).toHaveBeenCalledWith('Settings not saved')
})

it('leaves a switch where it was put when only the answer was lost', async () => {
  const { toggle, wanted, error } = await openPrefs()
  vi.spyOn(apiClient, 'put').mockRejectedValue(new ApiError('', { isTransportError: true }))
  vi.mocked(apiClient.get).mockResolvedValue(answer({ ...allOn, device: false }))
  await toggle('device')
  expect([wanted.value, error.value]).toEqual([{ ...allOn, device: false }, ''])
})
