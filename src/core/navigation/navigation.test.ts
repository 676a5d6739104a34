/*
 * Checks the navigation helpers together, along with `stableStringify`. The plain ones are called
 * directly, while page records and the back logic work on the window's `history.state`, which the
 * tests share. For the back logic `openPage` mounts a small page with its own router and hands out
 * spies, so that a test can tell which way back was taken.
 */
import { mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, expect, it, vi } from 'vitest'
import { stableStringify } from '@/core/stableStringify'
import { signInAs } from '@/core/stores/signInAs'
import { contextQuery, contextQueryWithStore } from './contextQuery'
import { completeCreationFlow, loadCreationFlow, removeCreationFlow, saveCreationFlow } from './creationFlow'
import { clearPageState, readPageState, writePageState } from './pageState'
import { isSafeRedirect } from './safeRedirect'
import { consumeEntryBack, useSourceBack, type SourceBackOptions } from './sourceBack'

// A `back` left in the state would count as the previous page in the next test.
afterEach(() => history.replaceState(null, ''))

it('carries single values of the context only', () => {
  // The array and the null are dropped, and `tab` is no context key.
  expect(contextQuery({ storeId: 3, deviceId: ['4', '5'], flow: null, tab: 'x' })).toEqual({ storeId: '3' })
  expect(contextQueryWithStore({}, 7)).toEqual({ storeId: '7' })
  expect(contextQueryWithStore({ storeId: '2' }, 7)).toEqual({ storeId: '2' })
  expect(contextQueryWithStore({}, 0)).toEqual({})
})

// The query is cut off before the path is judged, so `/login?x` is refused as `/login`. `/create`
// passes because only paths below `/create/` are creation pages.
it.each([
  ['/devices/3?x=1', true],
  ['/create', true],
  ['/create/ai?flow=1', false],
  ['/login?x', false],
  ['/loginx', true],
  ['//evil.example', false],
  ['devices', false],
])('%s is a page to go back to: %s', (path, safe) => {
  expect(isSafeRedirect(path)).toBe(safe)
})

it('hands a created work back to the task that asked for it', () => {
  const state = { returnTo: '/devices/3/new-task', deviceId: 3, storeId: 1 }
  const flow = saveCreationFlow(9, state)
  expect(completeCreationFlow(9, flow, 0)).toBeNull()
  // Completing writes the result under the same flow id, which the returned address carries to the
  // task page.
  expect(completeCreationFlow(9, flow, 55)).toBe(`/devices/3/new-task?flow=${flow}`)
  expect(loadCreationFlow(9, flow)).toMatchObject({ ...state, resultId: 55 })
  expect(loadCreationFlow(8, flow)).toBeNull()
  removeCreationFlow(9, flow)
  expect(loadCreationFlow(9, flow)).toBeNull()
})

it('forgets a hand-off after a day, and one that returns to another display', () => {
  // Only `Date` is faked; it stands still, so the age limit can be met to the millisecond.
  vi.useFakeTimers({ toFake: ['Date'] })
  const flow = saveCreationFlow(9, { returnTo: '/devices/3/new-task', deviceId: 3, storeId: 1 })
  const other = saveCreationFlow(9, { returnTo: '/devices/4/new-task', deviceId: 3, storeId: 1 })
  vi.setSystemTime(Date.now() + 86_400_000)
  // The first is exactly at the limit and still loads. The second never loads, because its path
  // names display 4 while its state names 3.
  expect([loadCreationFlow(9, flow), loadCreationFlow(9, other)]).toEqual([expect.anything(), null])
  vi.setSystemTime(Date.now() + 1)
  expect(loadCreationFlow(9, flow)).toBeNull()
  vi.useRealTimers()
})

it('keeps a page record in its history entry, for its user only', () => {
  // Stands for the router's own key, which writing and clearing must leave alone.
  history.replaceState({ back: '/' }, '')
  writePageState('deviceSchedule', 9, { day: 'monday' })
  // The owner is added on writing and compared on reading, so user 8 gets null.
  expect(readPageState('deviceSchedule', 9)).toEqual({ day: 'monday', owner: 9 })
  expect(readPageState('deviceSchedule', 8)).toBeNull()
  clearPageState('deviceSchedule')
  // Clearing sets the key to null rather than deleting it.
  expect(history.state).toEqual({ back: '/', deviceSchedule: null })
})

it('writes records with the same content as the same text', () => {
  // Keys are sorted at every depth, while the array keeps its order.
  expect(stableStringify({ b: 1, a: { d: 2, c: [3, { f: 1, e: 2 }] } })).toBe(
    '{"a":{"c":[3,{"e":2,"f":1}],"d":2},"b":1}',
  )
})

async function openPage(options: SourceBackOptions, previous: string | null = null) {
  // The router below keeps its history in memory, so this state stays as the one that
  // `previousEntry` reads.
  history.replaceState({ back: previous }, '')
  const page = { template: '<p />' }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:all(.*)*', component: page }],
  })
  // The route must stand before mounting; otherwise installing the router starts a navigation of
  // its own.
  await router.push('/devices/3')
  const replace = vi.spyOn(router, 'replace')
  const stepBack = vi.spyOn(router, 'back')
  let result: ReturnType<typeof useSourceBack> | undefined
  // `useRouter` and `useRoute` inject, so the call has to happen inside a component's setup.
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
  // The step inside the page wins although a source, a previous page and a parent are there too.
  expect([step.back(), undoStep.mock.calls.length, step.replace.mock.calls.length]).toEqual([true, 1, 0])

  const source = await openPage({ source: () => '/a', entry }, '/b')
  // `/b` stands before this page, not `/a`, so the source is opened by replacing instead of
  // stepping back.
  expect([source.back(), source.replace.mock.lastCall]).toEqual([true, ['/a']])

  const past = await openPage({ entry }, '/b')
  expect([past.back(), past.stepBack.mock.calls.length]).toEqual([true, 1])

  // With no previous page only the parent is left. It doesn't count for `canGoBack`, yet `back`
  // still opens it and returns true.
  const direct = await openPage({ entry })
  expect([direct.canGoBack.value, direct.back(), direct.replace.mock.lastCall]).toEqual([
    false,
    true,
    ['/devices'],
  ])
  expect([consumeEntryBack('/devices'), consumeEntryBack('/devices')]).toEqual([true, false])

  // With nowhere to go `back` returns false, which leaves the next move to the caller.
  expect((await openPage({})).back()).toBe(false)
})

it('does not count the sign-in page as history once signed in', async () => {
  // Without a token the sign-in page is an ordinary previous page.
  expect((await openPage({}, '/login?redirect=/')).hasSource.value).toBe(true)
  signInAs(1)
  expect((await openPage({}, '/login?redirect=/')).hasSource.value).toBe(false)
})
