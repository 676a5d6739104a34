import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { createRouter, createWebHistory } from 'vue-router'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import UiNavBar from './UiNavBar.vue'

enableAutoUnmount(afterEach)

type Props = InstanceType<typeof UiNavBar>['$props']

async function openBar(visited: string[], props: Partial<Props>) {
  history.replaceState(null, '')
  const router = createRouter({
    history: createWebHistory(),
    routes: [{ path: '/:page(.*)', component: { render: () => null } }],
  })
  for (const [step, address] of visited.entries())
    await (step ? router.push(address) : router.replace(address))
  const bar = mount(UiNavBar, { props, global: { plugins: [messageCatalog, router] } })
  const back = bar.find('[data-app-back]')
  return { router, back, name: back.exists() ? back.attributes('aria-label') : null }
}

const settings = { label: 'Settings', to: '/settings' }

test.each<[string, string[], Partial<Props>, string | null, string]>([
  ['reached from a page', ['/devices', '/x'], {}, 'Back', 'back'],
  ['opened directly', ['/x'], {}, 'Back', '/'],
  ['opened directly, with a fallback', ['/x'], { fallback: '/ads' }, 'Back', '/ads'],
  ['reached from a page, source-aware', ['/y', '/x'], { sourceBack: true, entry: settings }, 'Back', 'back'],
  [
    'opened directly, with a parent',
    ['/x'],
    { sourceBack: true, entry: settings },
    'Back to Settings',
    '/settings',
  ],
  ['opened directly, without a parent', ['/x'], { sourceBack: true }, null, ''],
  ['without a way back', ['/y', '/x'], { back: false }, null, ''],
  ['reached by signing in', ['/login?redirect=/x', '/x'], {}, 'Back', '/'],
])('a page %s', async (_, visited, props, name, leadsTo) => {
  signInAs(1)
  const bar = await openBar(visited, props)
  expect(bar.name).toBe(name)
  if (name === null) return

  const goBack = vi.spyOn(bar.router, 'back').mockReturnValue()
  await bar.back.trigger('click')
  await flushPromises()
  expect(goBack.mock.calls.length ? 'back' : bar.router.currentRoute.value.fullPath).toBe(leadsTo)
})

test("the page's own way back replaces every other", async () => {
  const onBack = vi.fn()
  const { router, back } = await openBar(['/x'], { sourceBack: true, entry: settings, onBack })
  await back.trigger('click')
  await flushPromises()
  expect(onBack).toHaveBeenCalledOnce()
  expect(router.currentRoute.value.fullPath).toBe('/x')
})
