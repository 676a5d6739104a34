/*
 * Runs page navigation with open sheets through a real router whose history is in memory.
 * `openPage` mounts one page that provides the sheet navigation; the tests open fake sheets there,
 * step back or follow links, then compare the path and the list of sheets that closed. A sheet
 * that closes has to take itself off with `remove`; one that refuses simply does nothing.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { provideSheetNavigation, sheetNavigationOfPage, type SheetNavigation } from './sheetNavigation'

enableAutoUnmount(afterEach)

const signIn = (id: number) =>
  useUserStore().signIn({ accessToken: 'a', refreshToken: 'r', user: { id } as UserInfo })
beforeEach(() => signIn(1))

/** A page one step into the history. Its sheets close when they are asked, unless they refuse. */
async function openPage(mayLeave?: () => boolean) {
  let sheets: SheetNavigation | undefined
  // Setup runs on mounting, so `sheets` is set only after `mount` below.
  const Page = { setup: () => ((sheets = provideSheetNavigation(mayLeave)), () => null) }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/page/:id?', component: Page },
      { path: '/:other', component: { render: () => null } },
    ],
  })
  await router.push('/before')
  await router.push("/page?q=it's")
  mount(RouterView, { global: { plugins: [router] } })
  if (!sheets) throw new Error('no page')
  const page = sheets
  const closed: string[] = []
  return {
    closed,
    openSheet: (id: string, refuses = false) =>
      page.open({ id, close: () => void (refuses || (closed.push(id), page.remove(id))) }),
    place: () => router.currentRoute.value.path,
    goBack: () => (router.back(), flushPromises()),
    follow: (link: string) => (router.push(link).catch(() => {}), flushPromises()),
  }
}

test('a step back closes the newest sheet, and leaves once none is open', async () => {
  const { openSheet, goBack, place, closed } = await openPage()
  // The second 'one' moves that sheet to the top instead of adding a third, so two steps back
  // close both and the next one leaves.
  for (const id of ['one', 'two', 'one']) openSheet(id)
  await goBack()
  await goBack()
  expect([place(), closed]).toEqual(['/page', ['one', 'two']])
  await goBack()
  expect([place(), sheetNavigationOfPage()]).toEqual(['/before', null])
})

test('a step back to another record of the same kind closes the newest sheet first', async () => {
  const { openSheet, follow, goBack, place } = await openPage()
  // Both paths share one route, so the router keeps the page's component and only its parameters
  // change; a guard for leaving alone would not run.
  await follow('/page/2')
  openSheet('one')
  await goBack()
  expect(place()).toBe('/page/2')
  await goBack()
  expect(place()).toBe('/page')
})

test('a link gets where it leads from any sheet, unless one refuses to close', async () => {
  const { openSheet, follow, place, closed } = await openPage()
  openSheet('form', true)
  openSheet('question')
  await follow('/support')
  expect([place(), closed]).toEqual(['/page', ['question']])
  // Opening under the same id replaces the sheet that refused, so nothing holds up the second try.
  openSheet('form')
  await follow('/support')
  expect(place()).toBe('/support')
})

test('nothing holds up a sign-out or a change of user', async () => {
  const mayLeave = vi.fn(() => false)
  const first = await openPage(mayLeave)
  first.openSheet('form', true)
  await first.follow('/login')
  expect(first.place()).toBe('/login')

  const second = await openPage(mayLeave)
  // The page was opened under user 1; once another has signed in, `mayLeave` is not even asked,
  // though it would refuse.
  signIn(2)
  await second.follow('/before')
  expect([second.place(), mayLeave.mock.calls]).toEqual(['/before', []])
})
