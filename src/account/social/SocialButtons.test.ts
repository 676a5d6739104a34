/*
 * Mounts the provider buttons and checks what they show and emit: locked while a provider is being
 * asked, and in mock mode a typed identity instead of a provider's answer.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import SocialButtons from './SocialButtons.vue'

function show(props: object) {
  return mount(SocialButtons, {
    props: { providers: ['google', 'apple'], ...props },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
}

test('while one provider is asked, its button says so and none can be pressed', () => {
  const buttons = show({ loadingProvider: 'apple', purpose: 'verify' }).findAll('button')
  expect(buttons.map((button) => button.text())).toEqual(['Verify with Google', 'Processing…'])
  expect(buttons.every((button) => button.attributes('disabled') !== undefined)).toBe(true)
})

test('a developer types who to be', async () => {
  const app = show({ devMock: true })
  await app.get('[data-provider=apple]').trigger('click')
  // The click loads the sheet on demand, so the test waits for the import and then for the
  // rendering.
  await vi.dynamicImportSettled()
  await flushPromises()
  // The click alone selects nobody; the submitted sheet does.
  expect(app.emitted('select')).toBeUndefined()
  document.querySelector('[data-dev-mock-sheet]')?.dispatchEvent(new Event('submit', { cancelable: true }))
  // The suggested Apple identity has no email, which leaves nothing between the two bars of the
  // token.
  expect(app.emitted('select')?.[0]).toEqual([
    'apple',
    {
      provider: 'apple',
      idToken: 'devmock:apple:dev_apple_1||Apple Shop',
      displayName: 'Apple Shop',
      platform: 'web',
    },
  ])
})
