import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import SocialButtons from '@/account/social/SocialButtons.vue'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import DeletionFlow from './DeletionFlow.vue'
import { takeDeletionReceipt } from './deletionNotice'

enableAutoUnmount(afterEach)

const SOON = new Date(Date.now() + 7 * 86_400_000).toISOString()
const envelope = (data: unknown) => ({ code: 0, message: '', data: data as never })
const refusal = (data: object, code = 400) => new ApiError('Refused.', { code, data })
const lostAnswer = new ApiError('timeout', { isTransportError: true })
const post = vi.fn<(path: string, body?: unknown) => Promise<unknown>>()

const answers: Record<string, unknown> = {
  '/auth/account/deletion/code': {
    resendAfterSeconds: 60,
    expiresInSeconds: 600,
    maskedEmail: 'm***@noodles.hk',
  },
  '/auth/account/deletion/verify': { verificationToken: 'secret-grant', expiresInSeconds: 900 },
  '/auth/account/deletion': { scheduledAt: SOON },
}

beforeEach(() => {
  post.mockReset().mockImplementation(async (path) => envelope(answers[path]))
  vi.spyOn(apiClient, 'post').mockImplementation(post as never)
})
afterEach(() => vi.waitFor(() => expect(document.querySelector('.ui-confirm')).toBeNull(), 2000))

function answerStatus(status: object): void {
  vi.spyOn(apiClient, 'get').mockResolvedValue(envelope({ status: 'none', method: 'email', ...status }))
}

/** The settings page as far as the flow knows it: it holds the merchant while something runs. */
async function openFlow(address: string, status: object = {}) {
  const user = signInAs(7, { nickname: 'Mei' })
  answerStatus(status)
  let isBusy = false
  const settings = {
    components: { DeletionFlow },
    setup: () => ({ tell: (busy: boolean) => (isBusy = busy) }),
    template: '<DeletionFlow :step="$route.params.section" @busy="tell" />',
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/settings/:section', component: settings },
      { path: '/login', component: { template: '<p>Sign in</p>' } },
    ],
  })
  router.beforeEach(() => !isBusy)
  await router.push(address)
  const app = mount({ template: '<RouterView />' }, { global: { plugins: [router, messageCatalog] } })
  await flushPromises()
  return {
    app,
    user,
    path: () => router.currentRoute.value.path,
    error: () => app.find('[data-deletion-error]').text(),
    async press(action: string) {
      await app.get(`[data-action=${action}]`).trigger('click')
      await flushPromises()
    },
    async enter(field: string, value: string) {
      await app.get(field).setValue(value)
      await app.get('#deletion-proof').trigger('submit')
      await flushPromises()
    },
  }
}

async function openConfirmation() {
  const flow = await openFlow('/settings/deletion')
  await flow.press('notice')
  await flow.enter('#deletion-code', '12-34 56x')
  return flow
}

async function agreeAndSubmit({ app, press }: Awaited<ReturnType<typeof openFlow>>) {
  await app.get('[data-field=agree]').setValue(true)
  await press('submit')
  document.querySelector<HTMLElement>('[data-confirm-action]')?.click()
  await flushPromises()
}

test('a code leads to the last question, and what it proved is stored nowhere', async () => {
  const { path, app } = await openConfirmation()
  expect(post).toHaveBeenLastCalledWith(
    '/auth/account/deletion/verify',
    { code: '123456' },
    expect.anything(),
  )
  expect(path()).toBe('/settings/deletion-confirm')
  expect(app.get('[data-verified]').text()).toBe('Verified by email')
  expect(JSON.stringify([{ ...sessionStorage }, { ...localStorage }])).not.toContain('secret-grant')
})

test('an accepted request signs out, takes the conversations along and leaves its receipt', async () => {
  const flow = await openConfirmation()
  const conversation = `creator-cloud-session:${flow.user.userInfo?.id}:conv-1`
  localStorage.setItem(conversation, '{}')
  await agreeAndSubmit(flow)
  expect(localStorage.getItem(conversation)).toBeNull()
  expect([flow.path(), flow.user.token]).toEqual(['/login', ''])
  expect(takeDeletionReceipt()).toEqual({ scheduledAt: SOON })
  expect(sessionStorage).toHaveLength(0)
})

test('an accepted request counts when another call has learnt first that the session ended', async () => {
  const flow = await openConfirmation()
  let accept = (_: unknown) => {}
  post.mockReturnValue(new Promise((resolve) => (accept = resolve)))
  await agreeAndSubmit(flow)
  flow.user.logout()
  accept(envelope({ scheduledAt: SOON }))
  await flushPromises()
  expect(flow.path()).toBe('/login')
  expect(takeDeletionReceipt()).toEqual({ scheduledAt: SOON })
})

test('an accepted request counts when its answer got lost', async () => {
  const flow = await openConfirmation()
  post.mockRejectedValueOnce(lostAnswer)
  answerStatus({ status: 'pending', scheduledAt: SOON })
  await agreeAndSubmit(flow)
  expect([flow.path(), flow.user.token]).toEqual(['/login', ''])
  expect(takeDeletionReceipt()).toEqual({ scheduledAt: SOON })
})

test('a refused request stays in its question, which can be put again', async () => {
  const flow = await openConfirmation()
  post.mockRejectedValueOnce(refusal({}))
  await agreeAndSubmit(flow)
  const alert = document.querySelector('.ui-confirm [role=alert]')
  expect(alert?.textContent).toBe('Could not submit the request. Try again; your confirmation is kept.')
  expect([flow.path(), flow.user.token]).toEqual(['/settings/deletion-confirm', 'token-7'])
  document.querySelector<HTMLElement>('[data-confirm-cancel]')?.click()
})

test.each([
  [{ reason: 'invalid', attemptsRemaining: 4 }, 'Incorrect code. Attempts left: 4.'],
  [{ reason: 'invalid' }, 'Incorrect code. Attempts left: 0.'],
  [{ reason: 'expired' }, 'The code has expired. Request a new one.'],
  [{ reason: 'input_required' }, 'Enter the full 6-digit code.'],
  [{}, 'Verification failed. Try again; what you entered is kept.'],
  [null, 'We don’t know yet whether this went through. You can safely try again.'],
])('a code refused with %o says what to do', async (details, text) => {
  const { press, enter, error, app } = await openFlow('/settings/deletion')
  await press('notice')
  post.mockRejectedValue(details ? refusal(details) : lostAnswer)
  await enter('#deletion-code', '123456')
  expect(error()).toBe(text)
  expect(app.get<HTMLInputElement>('#deletion-code').element.value).toBe('123456')
})

test('a linked social account proves the owner, another one does not', async () => {
  const { app, path, press, error } = await openFlow('/settings/deletion', {
    method: 'oauth',
    oauthProviders: ['google'],
  })
  await press('notice')
  const typed = { provider: 'google', platform: 'web', idToken: 'mei' }
  const choose = () => app.getComponent(SocialButtons).vm.$emit('select', 'google', typed)
  post.mockRejectedValueOnce(refusal({ reason: 'oauth_account_mismatch' }))
  choose()
  await flushPromises()
  expect(error()).toContain('not linked to this user')
  choose()
  await flushPromises()
  expect(post).toHaveBeenLastCalledWith('/auth/account/deletion/verify', typed, expect.anything())
  expect([path(), app.get('[data-verified]').text()]).toEqual([
    '/settings/deletion-confirm',
    'Social identity verified',
  ])
})

test('five digits and no password are not sent', async () => {
  const code = await openFlow('/settings/deletion')
  await code.press('notice')
  await code.enter('#deletion-code', '12345')
  expect(code.error()).toBe('Enter the full 6-digit code.')

  const password = await openFlow('/settings/deletion', { method: 'password' })
  await password.press('notice')
  await password.enter('#deletion-password', '')
  expect(password.error()).toBe('Enter your login password.')
  expect(post.mock.calls.map(([path]) => path)).toEqual(['/auth/account/deletion/code'])
})

test('a code that was just sent is not sent again, and one asked for too soon says how long to wait', async () => {
  const first = await openFlow('/settings/deletion')
  await first.press('notice')
  first.app.unmount()
  const second = await openFlow('/settings/deletion')
  await second.press('notice')
  expect([second.path(), post.mock.calls.length]).toEqual(['/settings/deletion-verify', 1])

  sessionStorage.clear()
  post.mockRejectedValue(refusal({ retryAfterSeconds: 42 }, 429))
  const third = await openFlow('/settings/deletion')
  await third.press('notice')
  expect([third.path(), third.error()]).toEqual([
    '/settings/deletion',
    'Wait 42s before requesting another code.',
  ])
})

test('where the progress cannot be kept, the merchant stays and is told', async () => {
  vi.spyOn(globalThis, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('blocked', 'SecurityError')
  })
  const { press, path, error } = await openFlow('/settings/deletion', { method: 'password' })
  await press('notice')
  expect(path()).toBe('/settings/deletion')
  expect(error()).toContain('Could not save your progress.')
})

test('a pending request is cancelled once, and its receipt stays for the merchant', async () => {
  const pending = { status: 'pending', scheduledAt: SOON, phase: 'waiting' }
  const { path, press, user, app } = await openFlow('/settings/deletion', pending)
  expect([path(), user.userInfo?.deletionScheduledAt]).toEqual(['/settings/deletion-pending', SOON])

  answerStatus({})
  post.mockResolvedValue(envelope({ cancelledAt: '2026-12-24T08:00:00.000Z' }))
  await press('cancel')
  expect([path(), user.userInfo?.deletionScheduledAt]).toEqual(['/settings/deletion-result', undefined])
  expect(app.get('[data-view=result]').text()).toContain('12/24/2026')
})

test('a cancellation counts when its answer got lost', async () => {
  const { path, press } = await openFlow('/settings/deletion-pending', {
    status: 'pending',
    scheduledAt: SOON,
  })
  post.mockRejectedValue(lostAnswer)
  answerStatus({})
  await press('cancel')
  expect(path()).toBe('/settings/deletion-result')
})

test('a request that is due can no longer be cancelled', async () => {
  const { press, app } = await openFlow('/settings/deletion-pending', {
    status: 'pending',
    scheduledAt: SOON,
    phase: 'x',
  })
  post.mockRejectedValue(refusal({ reason: 'deletion_due' }, 409))
  await press('cancel')
  expect(app.find('[data-due]').exists()).toBe(true)
  expect(app.get('[data-action=cancel]').attributes('disabled')).toBeDefined()
})
