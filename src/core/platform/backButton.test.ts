/*
 * Presses the phone's back button through the listener that the handler registers, and names what
 * came of it. visit builds the history, installs the handler and returns a press, which reports
 * leaving the app, going back or the address it ends on. The router's back is only recorded, not
 * carried out, so a press can be repeated on the same page.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRouter, createWebHistory } from 'vue-router'
import { signInAs } from '@/core/stores/signInAs'
import { holdBack, installBackButtonHandler } from './backButton'

type BackListener = (event: { canGoBack: boolean }) => void
const phone = vi.hoisted(() => ({ exitApp: vi.fn(), onBack: null as BackListener | null }))

vi.mock('./platform', () => ({ isNativePlatform: () => true }))
vi.mock('@capacitor/app', () => ({
  App: {
    exitApp: phone.exitApp,
    addListener: (_: string, listener: BackListener) => void (phone.onBack = listener),
  },
}))

const page = { render: () => null }

async function visit(...addresses: string[]) {
  // The browser history outlives a test, and the router would take the neighbours of the entry
  // from its state.
  history.replaceState(null, '')
  const router = createRouter({
    history: createWebHistory(),
    routes: ['home', 'login', 'welcome', 'devices'].map((name) => ({
      name,
      path: name === 'home' ? '/' : `/${name}`,
      component: page,
    })),
  })
  for (const [step, address] of addresses.entries())
    await (step ? router.push(address) : router.replace(address))
  const back = vi.spyOn(router, 'back').mockReturnValue()
  await installBackButtonHandler(router)
  return async () => {
    back.mockClear()
    phone.exitApp.mockClear()
    phone.onBack?.({ canGoBack: addresses.length > 1 })
    await flushPromises()
    if (phone.exitApp.mock.calls.length) return 'leaves the app'
    return back.mock.calls.length ? 'goes back' : `stays on ${router.currentRoute.value.fullPath}`
  }
}

beforeEach(() => {
  signInAs(1)
})
afterEach(() => {
  document.body.innerHTML = ''
})

// In the last row canGoBack is true, but a sign-in page does not count as a previous entry, so the
// press replaces /devices with /.
test.each([
  [['/', '/devices'], 'goes back'],
  [['/devices'], 'stays on /'],
  [['/'], 'leaves the app'],
  [['/', '/login'], 'leaves the app'],
  [['/welcome', '/'], 'leaves the app'],
  [['/login?redirect=/devices', '/devices'], 'stays on /'],
])('after %j the back button %s', async (addresses, outcome) => {
  const press = await visit(...addresses)
  expect(await press()).toBe(outcome)
})

test('what lies on top takes the press first, and a hold takes them all', async () => {
  const press = await visit('/')
  const pressed: string[] = []
  document.body.innerHTML = `
    <button data-app-back id="page"></button>
    <button data-app-back id="sheet"></button>
    <div class="van-overlay" id="high" style="z-index: 2002"></div>
    <div class="van-overlay" id="low" style="z-index: 2001"></div>
    <div class="van-overlay" id="hidden" style="z-index: 3000; display: none"></div>
    <div class="van-dialog"><button class="van-dialog__cancel" id="dialog"></button></div>`
  // Closes a layer as its own component would; without the removal each further press would reach
  // the same layer again.
  document.body.onclick = (event) => {
    if (!(event.target instanceof Element)) return
    pressed.push(event.target.id)
    const layer = event.target.closest('.van-dialog, .van-overlay')
    layer?.remove()
  }
  const takeEscape = (event: Event) => event.preventDefault()

  const letGo = holdBack()
  await press()
  letGo()
  // A prevented Escape makes dispatchEvent return false, which counts as a press taken.
  document.addEventListener('keydown', takeEscape)
  await press()
  expect(pressed).toEqual([])

  document.removeEventListener('keydown', takeEscape)
  // The dialog comes before the overlays; then 2002 goes before 2001, and 3000 is skipped as it is
  // not displayed. With no layer left, the last marked button is clicked.
  for (let presses = 0; presses < 4; presses++) expect(await press()).toBe('stays on /')
  expect(pressed).toEqual(['dialog', 'high', 'low', 'sheet'])
  document.body.onclick = null
})
