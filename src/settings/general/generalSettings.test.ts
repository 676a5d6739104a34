import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { showToast } from 'vant'
import { getProfile, updateProfile } from '@/core/api/auth'
import { ApiError } from '@/core/http/errors'
import { currentLocale, fetchLocale, setLocalePreference, t } from '@/core/messages/catalog'
import { chosenTimeZone } from '@/core/stores/chosenTimeZone'
import { signInAs } from '@/core/stores/signInAs'
import { choiceLabel, choicesOf, type Preference } from './preferences'
import { useGeneralSettings } from './useGeneralSettings'

vi.mock('@/core/api/auth')
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
vi.mock('@/core/messages/catalog', async (original) => {
  const catalog = await original<typeof import('@/core/messages/catalog')>()
  return { ...catalog, fetchLocale: vi.fn(catalog.fetchLocale) }
})

enableAutoUnmount(afterEach)
afterEach(() => setLocalePreference('en-US'))

const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const full = {
  getItem: () => null,
  setItem: () => {
    throw new Error('full')
  },
}

beforeEach(() => {
  signInAs(1)
  vi.mocked(getProfile).mockResolvedValue(answer({ id: 1, timezone: 'Asia/Hong_Kong' }))
  vi.mocked(updateProfile)
    .mockReset()
    .mockResolvedValue(answer({ id: 1 }))
  vi.mocked(showToast).mockClear()
})

async function openSettings() {
  const busy: boolean[] = []
  const made: ReturnType<typeof useGeneralSettings>[] = []
  mount({ setup: () => (made.push(useGeneralSettings((isBusy) => busy.push(isBusy))), () => h('p')) })
  const [settings] = made
  if (!settings) throw new Error('not mounted')
  await vi.waitFor(() => expect(settings.view.value).toBe('ready'))
  async function choose(preference: Preference, value: string) {
    settings?.open(preference)
    await settings?.choose(value)
  }
  return { ...settings, busy, choose }
}

it('sends the phone’s own language for "System default", and follows the phone from then on', async () => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue('ar-EG')
  const { choose, values, opened, busy } = await openSettings()
  await choose('language', 'system')
  expect(vi.mocked(updateProfile).mock.calls).toEqual([[{ locale: 'ar' }]])
  expect([localStorage.getItem('locale'), currentLocale(), opened.value]).toEqual([null, 'ar', null])
  expect(choiceLabel('language', values.value.language)).toBe('لغة النظام')
  expect(busy).toEqual([true, false])
})

it.each<[string, () => unknown, Preference, string, string]>([
  [
    'the service refuses',
    () => vi.mocked(updateProfile).mockRejectedValue(new ApiError('Closed for today', { code: 409 })),
    'timezone',
    'Asia/Dubai',
    'Closed for today',
  ],
  [
    'no answer comes',
    () => vi.mocked(updateProfile).mockRejectedValue(new ApiError('', { isTransportError: true })),
    'timezone',
    'Asia/Dubai',
    t('common.unconfirmed'),
  ],
  [
    'the texts of a language do not load',
    () => vi.mocked(fetchLocale).mockResolvedValueOnce(false),
    'language',
    'ar',
    'Unable to save. Check your connection and try again.',
  ],
  [
    'the phone cannot keep the language',
    () => vi.stubGlobal('localStorage', full),
    'language',
    'ar',
    'Unable to save the interface language. Check browser storage permissions and try again.',
  ],
  [
    'the phone cannot keep the currency',
    () => vi.stubGlobal('localStorage', full),
    'currency',
    'SAR',
    'Not saved. Local storage is full or disabled. Try again.',
  ],
])('keeps what was chosen before when %s, and says why', async (_, fail, preference, value, words) => {
  const { choose, values, opened, error, sending } = await openSettings()
  const before = { ...values.value }
  fail()
  await choose(preference, value)
  expect(error.value).toBe(words)
  expect([values.value, opened.value, sending.value]).toEqual([before, preference, null])
  expect(showToast).not.toHaveBeenCalled()
})

it('sends one choice at a time, and none that is current', async () => {
  const { choose, open, values } = await openSettings()
  await choose('timezone', 'Asia/Hong_Kong')
  expect(updateProfile).not.toHaveBeenCalled()
  const first = choose('timezone', 'Asia/Dubai')
  open('timezone')
  await choose('timezone', 'Asia/Tokyo')
  await first
  expect(vi.mocked(updateProfile).mock.calls).toEqual([[{ timezone: 'Asia/Dubai' }]])
  expect([values.value.timezone, chosenTimeZone()]).toEqual(['Asia/Dubai', 'Asia/Dubai'])
})

it('changes nothing for whoever signs in before the answer comes', async () => {
  const { choose, values, busy } = await openSettings()
  vi.mocked(updateProfile).mockImplementation(async () => {
    signInAs(2, { timezone: 'Europe/Paris' })
    return answer({ id: 1 })
  })
  await choose('language', 'ar')
  expect([currentLocale(), values.value.timezone, busy.at(-1)]).toEqual(['en-US', 'Europe/Paris', false])
  expect(showToast).not.toHaveBeenCalled()
})

it('offers a time zone that was set elsewhere by its own name, after the others', () => {
  expect(choicesOf('timezone', 'UTC')).toHaveLength(19)
  const other = 'America/Sao_Paulo'
  expect(choicesOf('timezone', other).slice(19)).toEqual([{ value: other, label: other }])
})
