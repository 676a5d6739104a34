import { AxiosError, type AxiosAdapter, type InternalAxiosRequestConfig } from 'axios'
import { showToast } from 'vant'
import { beforeEach, expect, it, vi } from 'vitest'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { apiClient } from './client'
import { connectClient, type ClientLinks } from './links'
import { transport } from './transport'

vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))

type Reply = { status?: number; body?: unknown } | 'no answer'
type Service = (call: { path: string; token: string }) => Reply | Promise<Reply>

const ok = { body: { code: 0, message: '', data: null } }
const expired = { body: { code: 401, message: 'expired', data: null } }
const renewed = {
  body: { code: 0, message: '', data: { accessToken: 'fresh', refreshToken: 'fresh-refresh' } },
}

let calls: string[]
let links: { [K in keyof ClientLinks]: ReturnType<typeof vi.fn> }

/** A service that answers each call as told; the client's own code runs whole. */
function serve(service: Service): void {
  const adapter: AxiosAdapter = async (config: InternalAxiosRequestConfig) => {
    const token = String(config.headers.get('Authorization') ?? '').replace('Bearer ', '')
    calls.push(`${config.url}${token && ` ${token}`}`)
    const reply = await service({ path: config.url ?? '', token })
    if (reply === 'no answer') throw new AxiosError('Network Error', 'ERR_NETWORK', config)
    const status = reply.status ?? 200
    const response = { data: reply.body, status, statusText: '', headers: {}, config }
    if (status >= 300) throw new AxiosError(`status ${status}`, undefined, config, null, response)
    return response
  }
  transport.defaults.adapter = adapter
}

function signIn(id = 1, token = 'stale'): void {
  const user = { id } as UserInfo
  useUserStore().signIn({ accessToken: token, refreshToken: `${token}-refresh`, user })
}

beforeEach(() => {
  vi.mocked(showToast).mockClear()
  calls = []
  links = {
    currentRoute: vi.fn(() => ({ name: 'devices', fullPath: '/devices?x=1' })),
    openSignIn: vi.fn(),
    ensureAIConsent: vi.fn(async () => false),
    handleAIConsentRequired: vi.fn(),
    showBillingBlock: vi.fn(),
  }
  connectClient(links as unknown as ClientLinks)
})

it('sends one refresh for ten calls on an expired token, and all succeed', async () => {
  signIn()
  serve(({ path, token }) => {
    if (path === '/auth/refresh') return renewed
    return token === 'fresh' ? ok : expired
  })
  const paths = Array.from({ length: 10 }, (_, index) => `/stores/${index}`)
  await Promise.all(paths.map((path) => apiClient.get(path)))
  expect(calls.filter((call) => call.startsWith('/auth/refresh'))).toHaveLength(1)
  expect(calls.slice(11)).toEqual([...paths.slice(1), '/stores/0'].map((path) => `${path} fresh`))
  expect(useUserStore().refreshToken).toBe('fresh-refresh')
})

it('signs out and says why when the service refuses the refresh', async () => {
  signIn()
  serve(() => expired)
  await expect(Promise.all([apiClient.get('/ads'), apiClient.get('/stores')])).rejects.toMatchObject({
    code: 401,
  })
  expect(useUserStore().token).toBe('')
  expect(links.openSignIn.mock.calls).toEqual([[{ redirect: '/devices?x=1', reason: 'expired' }]])
  expect(showToast).not.toHaveBeenCalled()
})

it.each<[string, Reply]>([
  ['a dropped connection', 'no answer'],
  ['an error of the service', { status: 502 }],
])('stays signed in through %s during a refresh', async (_, reply) => {
  signIn()
  serve(({ path }) => (path === '/auth/refresh' ? reply : expired))
  const results = await Promise.allSettled([apiClient.get('/ads'), apiClient.get('/stores')])
  expect(results.map((result) => result.status === 'rejected' && result.reason.code)).toEqual([401, 401])
  expect(useUserStore().refreshToken).toBe('stale-refresh')
  expect(showToast).toHaveBeenCalledTimes(1)
})

it.each<[string, Reply]>([
  ['tokens', renewed],
  ['a refusal', { status: 401 }],
])('ignores %s for a session that ended during the refresh', async (_, reply) => {
  signIn()
  serve(({ path }) => {
    if (path !== '/auth/refresh') return expired
    useUserStore().logout()
    signIn(2, 'other account')
    return reply
  })
  await expect(apiClient.get('/ads')).rejects.toMatchObject({ code: 401 })
  expect(useUserStore().token).toBe('other account')
  expect(links.openSignIn).not.toHaveBeenCalled()
})

it('ends the session on HTTP 401 and repeats the reason to calls that fail just after', async () => {
  signIn()
  serve(() => ({ status: 401, body: { code: 401, message: '', data: { reason: 'signed_in_elsewhere' } } }))
  await Promise.allSettled([apiClient.get('/ads'), apiClient.get('/stores')])
  const query = { redirect: '/devices?x=1', reason: 'elsewhere' }
  expect(links.openSignIn.mock.calls).toEqual([[query], [query]])
})

it('sends a call again when the token changed while it was under way', async () => {
  signIn()
  serve(({ token }) => {
    if (token === 'fresh') return ok
    signIn(1, 'fresh')
    return { status: 401 }
  })
  await expect(apiClient.get('/ads')).resolves.toMatchObject({ code: 0 })
})

it.each<[string, Reply]>([
  ['HTTP 401', { status: 401 }],
  ['an expired token', expired],
])('leaves the next user alone when an older call ends with %s', async (_, reply) => {
  signIn()
  const user = useUserStore()
  serve(() => {
    user.logout()
    signIn(2, 'other account')
    return reply
  })
  await expect(apiClient.post('/ads')).rejects.toBeInstanceOf(Error)
  expect(calls).toHaveLength(1)
  expect(user.token).toBe('other account')
})

it.each<[string, Reply, object, string[]]>([
  ['/ads', { body: { code: 409, message: 'Taken', data: null } }, {}, ['Taken']],
  ['/ads', { body: 'gateway' }, {}, ['Request failed']],
  ['/ads', { status: 500, body: { message: 'Broken' } }, {}, ['Broken']],
  ['/ads', 'no answer', {}, ['Network error. Please try again later.']],
  ['/ads', 'no answer', { silent: true }, []],
  ['/ads', { body: { code: 409, message: '', data: { reason: 'x' } } }, { quietReasons: ['x'] }, []],
  ['/auth/login', { status: 401 }, {}, []],
  ['/auth/oauth/identities/google', 'no answer', {}, []],
  ['/billing/summary', 'no answer', {}, ['Network error. Please try again later.']],
])('%s failing with %o and %o shows %o', async (path, reply, options, toasts) => {
  serve(() => reply)
  await expect(apiClient.get(path, options)).rejects.toBeInstanceOf(Error)
  expect(vi.mocked(showToast).mock.calls.flat()).toEqual(toasts)
})

it('says nothing about a request that the app gave up itself', async () => {
  const controller = new AbortController()
  serve(() => new Promise(() => {}))
  transport.defaults.adapter = 'fetch'
  vi.stubGlobal('fetch', (_: unknown, { signal }: RequestInit) => {
    return new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
  })
  const call = apiClient.get('/ads', { signal: controller.signal })
  controller.abort()
  await expect(call).rejects.toMatchObject({ aborted: true })
  expect(showToast).not.toHaveBeenCalled()
})

it('opens the plan dialog even for a silent call', async () => {
  serve(() => ({ body: { code: 403, message: '', data: { reason: 'quota_exceeded' } } }))
  await expect(apiClient.post('/ads/1/generate', {}, { silent: true })).rejects.toMatchObject({ code: 403 })
  expect(links.showBillingBlock).toHaveBeenCalledWith('quota_exceeded')
})

it('never sends an AI request that the merchant did not allow', async () => {
  serve(() => ok)
  await expect(apiClient.post('/ai/copy-assist', {}, { aiProcessing: 'assist' })).rejects.toMatchObject({
    code: 403,
    data: { reason: 'ai_consent_required', local: true },
  })
  expect(links.ensureAIConsent).toHaveBeenCalledWith('assist')
  expect(calls).toEqual([])
})
