import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import AccountDeletionPage from './AccountDeletionPage.vue'

async function openPage(query = '') {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/legal/account-deletion', component: AccountDeletionPage },
      { path: '/:elsewhere(.*)', component: { template: '<p>elsewhere</p>' } },
    ],
  })
  await router.push(`/legal/account-deletion${query}`)
  const app = mount({ template: '<RouterView />' }, { global: { plugins: [router, messageCatalog] } })
  await flushPromises()
  return { app, router }
}

const refuse = (code: number) =>
  vi.spyOn(apiClient, 'get').mockRejectedValue(new ApiError('Refused.', { code }))

test.each([
  ['a visitor by way of the sign-in page', false, '/login?redirect=/settings/deletion'],
  ['a merchant', true, '/settings/deletion'],
])('%s starts deleting', async (_, isSignedIn, target) => {
  refuse(404)
  if (isSignedIn) signInAs(7)
  const { app, router } = await openPage()
  await app.get('[data-action=start-deletion]').trigger('click')
  await flushPromises()
  expect(router.currentRoute.value.fullPath).toBe(target)
})

test('a request from Facebook is confirmed by its code only', async () => {
  refuse(404)
  for (const code of ['%20', 'Call+us+on+555', 'a'.repeat(65)])
    expect((await openPage(`?fb_code=${code}`)).app.find('[data-fb-code]').exists()).toBe(false)
  const { app } = await openPage('?fb_code=%20AB-12%20')
  expect(app.get('[data-fb-code]').text()).toBe('Meta confirmation code: AB-12')
})

test.each([
  [404, '[data-support-empty]'],
  [500, '[data-support-failed]'],
])('support channels refused with %i leave the rest of the page', async (code, notice) => {
  refuse(code)
  const { app } = await openPage()
  expect([app.find(notice).exists(), app.findAll('[data-kept]').length]).toEqual([true, 9])
})
