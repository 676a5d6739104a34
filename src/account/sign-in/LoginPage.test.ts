import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRouter, createWebHistory } from 'vue-router'
import { saveDeletionReceipt } from '@/account/deletion/deletionNotice'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { readRecentAccounts, rememberRecentAccount } from '@/core/stores/recentAccounts'
import { useUserStore } from '@/core/stores/user'
import LoginPage from './LoginPage.vue'

enableAutoUnmount(afterEach)

const envelope = (data: unknown) => ({ code: 0, message: '', data: data as never })
const google = { enabled: true, providers: { google: { enabled: true, webClientId: 'id' } } }
const mei = { id: 1, username: 'mei.noodles' }
const signedIn = (user: object = mei) => envelope({ accessToken: 'a', refreshToken: 'r', user })
const post = vi.fn()

beforeEach(() => {
  post.mockReset().mockResolvedValue(signedIn())
  vi.spyOn(apiClient, 'post').mockImplementation(post)
})

async function openSignIn(address = '/login', config: unknown = null) {
  vi.spyOn(apiClient, 'get').mockResolvedValue(envelope(config))
  const router = createRouter({
    history: createWebHistory(),
    routes: [
      { path: '/login', component: LoginPage },
      { path: '/:elsewhere(.*)', component: { template: '<p>elsewhere</p>' } },
    ],
  })
  await router.push(address)
  const app = mount({ template: '<RouterView />' }, { global: { plugins: [router, messageCatalog] } })
  await flushPromises()
  return {
    app,
    router,
    back: () => app.find('[data-app-back]'),
    isSocial: () => app.find('[data-view=social]').exists(),
    async signIn(username: string, password: string) {
      await app.get('#login-username').setValue(username)
      await app.get('#login-password').setValue(password)
      await app.get('form').trigger('submit')
      await flushPromises()
    },
  }
}

test.each([
  ['/login?redirect=/create/ai?flow=1', mei, '/create/ai?flow=1'],
  ['/login?redirect=//elsewhere.example', mei, '/'],
  ['/login?redirect=https://elsewhere.example', mei, '/'],
  ['/login?redirect=/devices', { ...mei, deletionScheduledAt: '2027-01-01' }, '/settings/deletion-pending'],
])('%s leads on to the right page', async (address, user, target) => {
  post.mockResolvedValue(signedIn(user))
  const { router, signIn } = await openSignIn(address)
  await signIn(' mei@noodles.hk ', 'sovella-demo-1')
  expect(post).toHaveBeenCalledWith('/auth/login', { username: 'mei@noodles.hk', password: 'sovella-demo-1' })
  expect(router.currentRoute.value.fullPath).toBe(target)
  expect(useUserStore().token).toBe('a')
  expect(readRecentAccounts()).toEqual(['mei.noodles'])
})

test('the date of a requested deletion is told once, also when its receipt comes after the page', async () => {
  const { app, router, signIn } = await openSignIn('/login?reason=expired')
  const notice = () => app.find('[data-deletion-notice]')
  expect(notice().exists()).toBe(false)
  saveDeletionReceipt('2026-12-30T08:00:00.000Z')
  await router.replace('/login')
  await flushPromises()
  expect(notice().text()).toContain('12/30/2026')

  post.mockRejectedValue(new ApiError('Wrong password.', { code: 400 }))
  await signIn('mei', 'nonsense')
  expect(notice().exists()).toBe(false)
  expect((await openSignIn()).app.find('[data-deletion-notice]').exists()).toBe(false)
})

test('a refused password is emptied, the name stays, and the service says why', async () => {
  post.mockRejectedValue(new ApiError('Wrong password.', { code: 400 }))
  const { app, signIn } = await openSignIn('/login?reason=elsewhere')
  expect(app.find('[data-signed-in-elsewhere]').exists()).toBe(true)
  await signIn('mei', 'nonsense')
  expect(app.get('[role=alert]').text()).toBe('Wrong password.')
  expect(app.get<HTMLInputElement>('#login-password').element.value).toBe('')
  expect(app.get<HTMLInputElement>('#login-username').element.value).toBe('mei')
  expect(app.find('[data-signed-in-elsewhere]').exists()).toBe(false)
})

test.each([
  ['', '', ['login-username', 'login-password']],
  ['mei@shop', 'x', ['login-username']],
])('%j with %j is not sent', async (username, password, inError) => {
  const { app, signIn } = await openSignIn()
  await signIn(username, password)
  expect(app.findAll('[aria-invalid=true]').map((field) => field.attributes('id'))).toEqual(inError)
  expect(post).not.toHaveBeenCalled()
})

test('the buttons of the providers appear when the service offers them, unless a password was asked for', async () => {
  expect((await openSignIn('/login', google)).isSocial()).toBe(true)
  const { isSocial, back } = await openSignIn('/login?view=password', google)
  expect(isSocial()).toBe(false)
  await back().trigger('click')
  expect(isSocial()).toBe(true)
})

test('a provider that the service no longer offers goes, and the way back to it', async () => {
  localStorage.setItem('tarvo-oauth-config-v1', JSON.stringify(google))
  const { isSocial, back } = await openSignIn('/login', { ...google, enabled: false })
  expect([isSocial(), back().exists()]).toEqual([false, false])
})

test('registering does not start with a name that has an account, and the way back finds it again', async () => {
  rememberRecentAccount('mei.noodles')
  const { app, router, back } = await openSignIn()
  const press = async (words: string) => {
    await app
      .findAll('button')
      .find((button) => button.text() === words)
      ?.trigger('click')
    await vi.dynamicImportSettled()
  }
  await press('Create account')
  await expect.poll(() => router.currentRoute.value.query.mode).toBe('register')
  expect(app.get<HTMLInputElement>('#reg-username').element.value).toBe('')
  await back().trigger('click')
  expect(app.get<HTMLInputElement>('#login-username').element.value).toBe('mei.noodles')
})

test('a page that leaves takes no password along', async () => {
  const { app } = await openSignIn()
  await app.get('#login-password').setValue('sovella-demo-1')
  window.dispatchEvent(new Event('pagehide'))
  await flushPromises()
  expect(app.get<HTMLInputElement>('#login-password').element.value).toBe('')
})
