/*
 * Runs the real route table and the real guard over an in-memory history and checks where an
 * address ends up. Pages are swapped for empty ones, so redirects, ranking and sign-in are tested
 * without loading any page. The cases sign in first where the guard would otherwise send them
 * away.
 */
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, it, vi } from 'vitest'
import { markOnboardingSeen, onboardingSeen, rememberRecentAccount } from '@/core/stores/recentAccounts'
import { signInAs } from '@/core/stores/signInAs'
import { guard } from './guard'
import { routes } from './routes'

/**
 * Mock factories are lifted above the imports, so the spy has to be created just as early.
 */
const openLegalDoc = vi.hoisted(() => vi.fn())
vi.mock('@/consents/legal/openLegalDoc', () => ({ openLegalDoc }))

// Pages are fetched when they are entered; the addresses are what counts here.
const bare = routes.map((route) =>
  route.component ? { ...route, component: { render: () => null } } : route,
)

/**
 * A new router per call starts with no page behind it, like a fresh start of the app.
 */
async function open(address: string) {
  const router = createRouter({ history: createMemoryHistory(), routes: bare as typeof routes })
  router.beforeEach(guard)
  await router.push(address)
  return router
}

// A store id in the path wins over one in the query: 12 replaces 9. An id of 012 or 0 is refused,
// so the chat opens without it. The legal route takes two documents only, so cookies falls through
// to the catch-all and home.
it.each([
  ['/store/12/products?categoryId=3&storeId=9', '/products?categoryId=3&storeId=12'],
  ['/store/12', '/stores/12/manage?tab=info'],
  ['/upload?storeId=3&x=1', '/create/upload?storeId=3'],
  ['/ad/55/publish?storeId=2&foo=1', '/ad/55?storeId=2&play=1'],
  ['/ai-create?adId=12&deviceId=3', '/ad/12?deviceId=3'],
  ['/ai-create?adId=012', '/create/ai'],
  [
    '/ai-create?characterSource=official&characterId=8&deviceId=3',
    '/create/ai?deviceId=3&characterSource=official&characterId=8',
  ],
  ['/ai-create?characterSource=official&characterId=0', '/create/ai'],
  ['/ad/template', '/create'],
  ['/ad/template/edit/2', '/create'],
  ['/ad/template/image-edit/9', '/ad/9'],
  ['/legal/cookies', '/'],
])('%s leads to %s', async (address, target) => {
  signInAs(1)
  expect((await open(address)).currentRoute.value.fullPath).toBe(target)
})

// Each of the first four also fits a pattern with a parameter, such as /devices/:id; the fixed
// word must win.
it.each([
  ['/devices/bind', 'deviceBind'],
  ['/devices/7', 'deviceDetail'],
  ['/ad/trash', 'adTrash'],
  ['/settings/profile', 'settingsProfile'],
  ['/settings', 'settings'],
])('%s shows %s', async (address, name) => {
  signInAs(1)
  expect((await open(address)).currentRoute.value.name).toBe(name)
})

it('brings a visitor to the guide first, later to sign-in, with the page asked for', async () => {
  const asked = '/devices/7?x=1'
  const first = await open(asked)
  expect(first.currentRoute.value).toMatchObject({ name: 'welcome', query: { redirect: asked } })
  // The same address again: the guide has been shown by now, so sign-in is next.
  await first.push(asked)
  expect(first.currentRoute.value).toMatchObject({ name: 'login', query: { redirect: asked } })

  rememberRecentAccount('mei')
  expect((await open(asked)).currentRoute.value).toMatchObject({ name: 'login', query: { redirect: asked } })
  expect((await open('/')).currentRoute.value.fullPath).toBe('/login')
})

it('counts the guide as seen once somebody starts the app signed in', async () => {
  signInAs(1)
  await open('/login')
  expect(onboardingSeen()).toBe(true)
})

it('opens a legal document and stays where it was', async () => {
  markOnboardingSeen()
  const router = await open('/login')
  await router.push('/legal/privacy')
  // False, because the sign-in page was already standing when the document was asked for.
  expect(openLegalDoc).toHaveBeenCalledWith('privacy', false)
  expect(router.currentRoute.value.name).toBe('login')
})
