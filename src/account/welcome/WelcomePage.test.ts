/*
 * Walks through the guide as a visitor does, with a real router, and checks the title, the address
 * and the history state after each move. openGuide mounts the page at an address and returns
 * helpers to press buttons and read the heading. Any other address shows a plain page, so leaving
 * the guide can be seen from the route alone.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { createRouter, createWebHistory } from 'vue-router'
import { messageCatalog } from '@/core/messages/catalog'
import { onboardingSeen } from '@/core/stores/recentAccounts'
import { signInAs } from '@/core/stores/signInAs'
import WelcomePage from './WelcomePage.vue'

// A guide left mounted would go on hearing the window's key events in later tests.
enableAutoUnmount(afterEach)

async function openGuide(address: string) {
  const page = { template: '<p>elsewhere</p>' }
  // Real browser history is needed, because the guide reads its trail from the global
  // history.state.
  const router = createRouter({
    history: createWebHistory(),
    routes: [
      { path: '/welcome', component: WelcomePage },
      { path: '/:elsewhere(.*)', component: page },
    ],
  })
  // Navigation comes before mounting, so that the guide finds its query when it is set up.
  await router.push(address)
  const app = mount({ template: '<RouterView />' }, { global: { plugins: [router, messageCatalog] } })
  const press = async (name: string) => {
    // Icon buttons have no text and are found by their label. If none matches, nothing is clicked,
    // and it is left to the next expectation to notice.
    const button = app
      .findAll('button')
      .find((each) => [each.text(), each.attributes('aria-label')].includes(name))
    await button?.trigger('click')
    await flushPromises()
  }
  return { app, router, press, title: () => app.get('h1').text() }
}

test('leads a visitor to the sign-in page, which knows where they wanted to go', async () => {
  const { app, router, press, title } = await openGuide('/welcome?redirect=/ad/5')
  expect(onboardingSeen()).toBe(true)

  await press('Next')
  await press('Next')
  expect(title()).toBe('Device management')
  expect(router.currentRoute.value.query).toEqual({ redirect: '/ad/5', slide: '3' })
  // Going from 1 to 2 notes 1, and going on to 3 notes 2.
  expect(history.state.guideTrail).toEqual([1, 2])

  await press('Previous slide')
  expect(title()).toBe('Ad management')
  expect(app.get('section').attributes('data-motion')).toBe('back')

  await press('Skip')
  expect(router.currentRoute.value.fullPath).toBe('/login?redirect=/ad/5')
})

test('takes a merchant who is signed in straight on', async () => {
  signInAs(1)
  // An address that begins with two slashes leads to another host, so it is dropped and the home
  // page opens.
  const { router, press } = await openGuide('/welcome?slide=3&redirect=//example.com')
  await press('Get started')
  expect(router.currentRoute.value.fullPath).toBe('/')
})

test('turns with the arrow keys, unless they mean something else', async () => {
  const { title } = await openGuide('/welcome')
  const press = async (key: string, more: KeyboardEventInit = {}) => {
    window.dispatchEvent(new KeyboardEvent('keydown', { key, cancelable: true, ...more }))
    await flushPromises()
  }
  // There is no slide before the first, and an arrow with Shift held belongs to somebody else, so
  // the title stays.
  await press('ArrowLeft')
  await press('ArrowRight', { shiftKey: true })
  expect(title()).toBe('Create with AI')
  await press('ArrowRight')
  expect(title()).toBe('Ad management')
})

test('offers a picture that did not load once more, and starts afresh on the next slide', async () => {
  const { app, press } = await openGuide('/welcome')
  await app.get('.art img').trigger('error')
  expect(app.get('[role=status]').text()).toContain('Illustration unavailable')
  await press('Retry')
  expect(app.find('.art img').exists()).toBe(true)

  // The picture fails a second time, and the next slide must not inherit that failure.
  await app.get('.art img').trigger('error')
  await press('Next')
  expect(app.find('[role=status]').exists()).toBe(false)
})
