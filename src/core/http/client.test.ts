import { showToast } from 'vant'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { apiClient } from './client'
import { lastForcedSignOut } from './forcedSignOut'
import { connectClient, type ClientLinks } from './links'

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
  vi.stubGlobal('fetch', async (address: string, { headers }: { headers: Record<string, string> }) => {
    const path = address.replace(/^.*\/api\/v1/, '')
    const token = headers.Authorization?.replace('Bearer ', '') ?? ''
    calls.push(`${path}${token && ` ${token}`}`)
    const reply = await service({ path, token })
    if (reply === 'no answer') throw new TypeError('Failed to fetch')
    return new Response(JSON.stringify(reply.body), { status: reply.status ?? 200 })
  })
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
    requireAIConsent: vi.fn(() => Promise.reject(new Error('refused'))),
    handleAIConsentRequired: vi.fn(),
    showBillingBlock: vi.fn(),
  }
  connectClient(links as unknown as ClientLinks)
})
afterEach(() => void vi.useRealTimers())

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

const busy = { body: { code: 429, message: 'Too many requests', data: null } }
const halfRenewed = { body: { code: 0, message: '', data: { accessToken: 'fresh' } } }

it.each<[string, Reply, string, number]>([
  ['a busy service', busy, 'Too many requests', 1],
  ['a dropped connection', 'no answer', 'Network error. Please try again later.', 3],
  ['an error of the service', { status: 502 }, 'Request failed', 3],
  ['an answer without both tokens', halfRenewed, 'Request failed', 3],
])('a refresh that ends with %s keeps the session and says so once', async (_, reply, words, tries) => {
  vi.useFakeTimers()
  signIn()
  serve(({ path }) => (path === '/auth/refresh' ? reply : expired))
  const answers = Promise.allSettled([apiClient.get('/ads'), apiClient.get('/stores')])
  await vi.advanceTimersByTimeAsync(60_000)
  const codes = (await answers).map((result) => result.status === 'rejected' && result.reason.code)
  expect(codes).toEqual([401, 401])
  expect(calls.filter((call) => call.startsWith('/auth/refresh'))).toHaveLength(tries)
  expect(useUserStore().token).toBe('stale')
  expect(vi.mocked(showToast).mock.calls).toEqual([[words]])
})

it.each([403, 1004])("keeps the service's reason for ending a session with code %i", async (code) => {
  vi.useFakeTimers()
  signIn()
  const suspended = { body: { code, message: 'This account has been suspended', data: null } }
  serve(({ path }) => (path === '/auth/refresh' ? suspended : expired))
  const answer = expect(apiClient.get('/ads')).rejects.toMatchObject({ code: 401 })
  await vi.advanceTimersByTimeAsync(60_000)
  await answer
  expect(links.openSignIn).toHaveBeenCalledWith({ redirect: '/devices?x=1', reason: 'expired' })
  expect(lastForcedSignOut()?.words).toBe('This account has been suspended')
  expect(showToast).not.toHaveBeenCalled()
  signIn()
  expect(lastForcedSignOut()).toBeNull()
})

/** What another tab of the same browser writes when it renews the session. */
function renewInOtherTab(): void {
  localStorage.setItem('access_token', 'fresh')
  localStorage.setItem('refresh_token', 'fresh-refresh')
}

it.each<[string, Reply]>([
  ['an expired token', expired],
  ['HTTP 401', { status: 401 }],
])('goes on with the tokens of another tab after %s', async (_, reply) => {
  signIn()
  renewInOtherTab()
  serve(({ token }) => (token === 'fresh' ? ok : reply))
  await expect(apiClient.get('/ads')).resolves.toMatchObject({ code: 0 })
  expect(calls).toEqual(['/ads stale', '/ads fresh'])
})

it('goes on with them as well when both tabs renewed at once and this one was refused', async () => {
  signIn()
  serve(({ path, token }) => {
    if (path === '/auth/refresh') renewInOtherTab()
    return token === 'fresh' ? ok : expired
  })
  await expect(apiClient.get('/ads')).resolves.toMatchObject({ code: 0 })
  expect(links.openSignIn).not.toHaveBeenCalled()
})

/** The browser's locks, the first of which another window holds. */
function holdFirstLock(): () => void {
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  let isFirst = true
  vi.stubGlobal('navigator', {
    locks: {
      async request(_: string, { signal }: { signal: AbortSignal }, run: () => Promise<unknown>) {
        const isHeld = isFirst
        isFirst = false
        const givesUp = new Promise((_, reject) => signal.addEventListener('abort', reject))
        if (isHeld) await Promise.race([released, givesUp])
        return run()
      },
    },
  })
  return release
}

it('waits for another window that renews the session, and takes its tokens', async () => {
  signIn()
  const release = holdFirstLock()
  serve(({ token }) => (token === 'fresh' ? ok : expired))
  const answer = apiClient.get('/ads')
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  renewInOtherTab()
  release()
  await expect(answer).resolves.toMatchObject({ code: 0 })
  expect(calls).toEqual(['/ads stale', '/ads fresh'])
})

it.each([
  ['in turns with other windows', true],
  ['on an older phone', false],
])(
  'renews a session once more when the answer is lost, after the first has arrived, %s',
  async (_, hasTurns) => {
    vi.useFakeTimers()
    signIn()
    let turn: Promise<unknown> = Promise.resolve()
    const request = (_: string, __: object, run: () => Promise<unknown>) => (turn = turn.then(run))
    vi.stubGlobal('navigator', hasTurns ? { locks: { request } } : {})
    const refreshes: Reply[] = ['no answer', renewed]
    serve(({ path, token }) => {
      if (path === '/auth/refresh') return refreshes.shift() ?? expired
      return token === 'fresh' ? ok : expired
    })
    const answer = apiClient.get('/ads')
    await vi.advanceTimersByTimeAsync(2_900)
    expect(refreshes).toHaveLength(1)
    await vi.advanceTimersByTimeAsync(100)
    await expect(answer).resolves.toMatchObject({ code: 0 })
    expect(showToast).not.toHaveBeenCalled()
  },
)

it('waits ten seconds for a window that fell asleep over it', async () => {
  vi.useFakeTimers()
  signIn()
  holdFirstLock()
  serve(({ path, token }) => (path === '/auth/refresh' ? renewed : token === 'fresh' ? ok : expired))
  const answer = apiClient.get('/ads')
  await vi.advanceTimersByTimeAsync(9_999)
  expect(calls).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  await expect(answer).resolves.toMatchObject({ code: 0 })
})

it.each([
  ['both', { accessToken: 'newest', refreshToken: 'newest-refresh' }, 'newest'],
  ['one token only', { accessToken: 'newest' }, 'fresh'],
])(
  'goes on with %s of a new password, also when its call had to renew the session',
  async (_, data, token) => {
    signIn()
    serve((call) => {
      if (call.path === '/auth/refresh') return renewed
      return call.token === 'fresh' ? { body: { code: 0, message: '', data } } : expired
    })
    await apiClient.put('/auth/password', {}, { issuesTokens: true })
    expect(useUserStore().token).toBe(token)
  },
)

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

it('ends the session on HTTP 401 and says why, once for all calls that fail', async () => {
  signIn()
  serve(() => ({ status: 401, body: { code: 401, message: '', data: { reason: 'signed_in_elsewhere' } } }))
  await Promise.allSettled([apiClient.get('/ads'), apiClient.get('/stores')])
  expect(links.openSignIn.mock.calls).toEqual([[{ redirect: '/devices?x=1', reason: 'elsewhere' }]])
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
  ['/ads', 'no answer', { quietIfUnclear: true }, []],
  ['/ads', { body: { code: 409, message: 'Taken', data: null } }, { quietIfUnclear: true }, ['Taken']],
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
  const leaving = new AbortController()
  serve(() => 'no answer')
  leaving.abort()
  await expect(apiClient.get('/ads', { signal: leaving.signal })).rejects.toMatchObject({ aborted: true })
  expect(showToast).not.toHaveBeenCalled()
})

it('opens the plan dialog even for a silent call', async () => {
  serve(() => ({ body: { code: 403, message: '', data: { reason: 'quota_exceeded' } } }))
  await expect(apiClient.post('/ads/1/generate', {}, { silent: true })).rejects.toMatchObject({ code: 403 })
  expect(links.showBillingBlock).toHaveBeenCalledWith('quota_exceeded')
})

it('never sends an AI request that the merchant did not allow', async () => {
  serve(() => ok)
  const refused = apiClient.post('/ai/copy-assist', {}, { aiProcessing: 'assist' })
  await expect(refused).rejects.toThrow('refused')
  expect(links.requireAIConsent).toHaveBeenCalledWith('assist', expect.any(Function))
  expect(calls).toEqual([])
})

it.each([
  ['the next merchant', () => signIn(2)],
  ['a visitor', () => useUserStore().logout()],
])('tells %s nothing of a refusal that was meant for the merchant before', async (_, change) => {
  signIn(1)
  serve(() => {
    change()
    return { body: { code: 403, message: 'No', data: { reason: 'quota_exceeded' } } }
  })
  await expect(apiClient.post('/ads/1/generate')).rejects.toMatchObject({ code: 403 })
  expect(links.showBillingBlock).not.toHaveBeenCalled()
})
