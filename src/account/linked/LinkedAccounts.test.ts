import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { askProvider } from '@/account/social/askProvider'
import { fetchOAuthConfig } from '@/account/social/fetchOAuthConfig'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import type { OAuthProvider } from '@/core/platform/oauthConfig'
import { SocialLoginCancelledError } from '@/core/platform/socialLoginCancelled'
import { signInAs } from '@/core/stores/signInAs'
import { useUserStore } from '@/core/stores/user'
import { bindOAuthIdentity, deleteOAuthIdentity, listOAuthIdentities, type OAuthIdentities } from './api'
import LinkedAccounts from './LinkedAccounts.vue'

vi.mock('@/account/social/askProvider')
vi.mock('@/account/social/fetchOAuthConfig')
vi.mock('./api')
enableAutoUnmount(afterEach)

const answer = <T>(data: T) => ({ code: 0, message: '', data })
const linked = (providers: OAuthProvider[], hasPassword = true): OAuthIdentities => ({
  identities: providers.map((provider) => ({ provider, email: `${provider}@shop.hk`, displayName: '' })),
  hasPassword,
  providers: {},
})
const config = {
  enabled: true,
  providers: { google: { enabled: true, webClientId: 'id' }, apple: { enabled: true } },
}
const google = { provider: 'google', platform: 'web', idToken: 'token' } as const

beforeEach(() => {
  vi.resetAllMocks()
  signInAs(1, { hasPassword: true })
  vi.mocked(fetchOAuthConfig).mockResolvedValue(config)
  vi.mocked(askProvider).mockResolvedValue(google)
})

async function show(known: OAuthIdentities, hasPassword = known.hasPassword === true) {
  vi.mocked(listOAuthIdentities).mockResolvedValue(answer(known))
  const section = mount(LinkedAccounts, {
    props: { hasPassword },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await flushPromises()
  const rows = () => section.findAll('[data-oauth-row]').map((row) => row.text())
  const press = async (provider: OAuthProvider) => {
    await section.get(`[data-oauth-row=${provider}]`).trigger('click')
    await flushPromises()
  }
  const error = () => section.find('[data-oauth-error]').text()
  return { section, rows, press, error }
}

async function confirmUnlink(): Promise<void> {
  const buttons = [...document.querySelectorAll<HTMLButtonElement>('.ui-sheet button')]
  buttons.find((button) => button.textContent?.trim() === 'Unlink')?.click()
  await flushPromises()
}

test('shows what can be linked, and what is linked even when it is no longer offered', async () => {
  const { rows } = await show(linked(['facebook']))
  expect(rows()).toEqual(['GoogleNot linked', 'Facebookfacebook@shop.hk'])
})

test('nobody is told "Not linked" when the service does not say', async () => {
  const { section, rows } = await show(linked([]))
  expect(rows()).toHaveLength(1)
  vi.mocked(listOAuthIdentities).mockRejectedValue(new Error('offline'))
  signInAs(2)
  await flushPromises()
  expect([rows(), section.emitted('updated')?.length]).toEqual([[], 1])
})

test('an account is linked, and the page hears how long that takes', async () => {
  const { section, rows, press, error } = await show(linked([]))
  vi.mocked(askProvider).mockRejectedValueOnce(new SocialLoginCancelledError())
  await press('google')
  expect(section.find('[data-oauth-error]').exists()).toBe(false)
  vi.mocked(bindOAuthIdentity).mockRejectedValueOnce(new ApiError('Taken.', { code: 409, data: null }))
  await press('google')
  expect(error()).toBe('Taken.')
  vi.mocked(bindOAuthIdentity).mockResolvedValue(answer(linked(['google'])))
  await press('google')
  expect(bindOAuthIdentity).toHaveBeenLastCalledWith(google)
  expect(rows()).toEqual(['Googlegoogle@shop.hk'])
  expect(section.emitted('busy')).toEqual([[true], [false], [true], [false], [true], [false]])
})

test('an account that was linked without an answer is shown as linked', async () => {
  const { section, rows, press } = await show(linked([]))
  vi.mocked(bindOAuthIdentity).mockRejectedValue(new ApiError('', { isTransportError: true }))
  vi.mocked(listOAuthIdentities).mockResolvedValue(answer(linked(['google'])))
  await press('google')
  expect(rows()).toEqual(['Googlegoogle@shop.hk'])
  expect(section.find('[data-oauth-error]').exists()).toBe(false)
})

test('what comes back for somebody who has gone changes nothing', async () => {
  const { press } = await show(linked([]))
  let prove = () => {}
  vi.mocked(askProvider).mockReturnValue(new Promise((resolve) => (prove = () => resolve(google))))
  await press('google')
  signInAs(2, { hasPassword: true })
  prove()
  await flushPromises()
  expect(bindOAuthIdentity).not.toHaveBeenCalled()
})

test('the only way to sign in stays until there is a password', async () => {
  const { section, press, error } = await show(linked(['google'], false), true)
  expect(useUserStore().userInfo?.hasPassword).toBe(false)
  await section.setProps({ hasPassword: false })
  await press('google')
  expect(error()).toContain('Set a login password')
  expect(document.querySelector('.ui-confirm')).toBeNull()

  await section.setProps({ hasPassword: true })
  await press('google')
  vi.mocked(deleteOAuthIdentity).mockRejectedValueOnce(new ApiError('', { code: 409 }))
  await confirmUnlink()
  expect(document.querySelector('.ui-confirm [role=alert]')?.textContent).toContain('Could not unlink')
  vi.mocked(deleteOAuthIdentity).mockResolvedValue(answer(linked([])))
  await confirmUnlink()
  expect(deleteOAuthIdentity).toHaveBeenCalledWith('google')
  expect(section.emitted('busy')?.at(-1)).toEqual([false])
})
