/*
 * Checks the order in which `useSourceBack` tries its ways back. `openPage` sets the previous
 * address in `history.state`, mounts a page around the composable and returns its result with
 * spies on the router. Which spy was called shows the way that was taken.
 */
import { mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, expect, it, vi } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { useSourceBack, type SourceBackOptions } from './sourceBack'

afterEach(() => history.replaceState(null, ''))

async function openPage(options: SourceBackOptions, previous: string | null = null) {
  // Set before mounting, because the computed values keep their result until the route changes or
  // another dependency does.
  history.replaceState({ back: previous }, '')
  const page = { template: '<p />' }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:all(.*)*', component: page }],
  })
  await router.push('/devices/3')
  const replace = vi.spyOn(router, 'replace')
  const stepBack = vi.spyOn(router, 'back')
  let result: ReturnType<typeof useSourceBack> | undefined
  const Page = { setup: () => ((result = useSourceBack(options)), () => null) }
  mount(Page, { global: { plugins: [router] } })
  if (!result) throw new Error('no page')
  return { ...result, replace, stepBack }
}

it('goes back inside the page, to its source, in the history, then to its parent', async () => {
  const undoStep = vi.fn()
  const entry = () => ({ label: 'Devices', to: '/devices' })

  const step = await openPage(
    { pageLevel: { active: () => true, back: undoStep }, source: () => '/a', entry },
    '/b',
  )
  // `back` asks the page's own step first, so the router is not touched.
  expect([step.back(), undoStep.mock.calls.length, step.replace.mock.calls.length]).toEqual([true, 1, 0])

  const source = await openPage({ source: () => '/a', entry }, '/b')
  // The call can be checked at once, since `returnTo` reaches `replace` before its first wait.
  expect([source.back(), source.replace.mock.lastCall]).toEqual([true, ['/a']])

  // The previous address has the same path and holds all the source's parameters; the extra `tab`
  // doesn't matter. So this is a step back, not a replace.
  const asked = await openPage({ source: () => '/a?flow=1' }, '/a?flow=1&tab=2')
  expect([asked.back(), asked.stepBack.mock.calls.length]).toEqual([true, 1])

  const past = await openPage({ entry }, '/b')
  expect([past.back(), past.stepBack.mock.calls.length]).toEqual([true, 1])

  const direct = await openPage({ entry })
  // `canGoBack` leaves the parent out, so it is false even though `back` succeeds.
  expect([direct.canGoBack.value, direct.back(), direct.replace.mock.lastCall]).toEqual([
    false,
    true,
    ['/devices'],
  ])

  expect((await openPage({})).back()).toBe(false)
})

it('does not count the sign-in page as history once signed in', async () => {
  expect((await openPage({}, '/login?redirect=/')).hasSource.value).toBe(true)
  signInAs(1)
  // With a token `previousEntry` gives null for `/login`, and no source is set either.
  expect((await openPage({}, '/login?redirect=/')).hasSource.value).toBe(false)
})
