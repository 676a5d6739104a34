/*
 * Runs usePageQuery inside a mounted page, with a real router over memory history. openPage gives
 * handles that start a write, end the loading of the second page and read the address, so each
 * test sets the order of writes and navigations itself. Outcomes are read from the promises and
 * from the full address.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { KeepAlive, h } from 'vue'
import { createMemoryHistory, createRouter, onBeforeRouteLeave, RouterView } from 'vue-router'
import { afterEach, expect, test } from 'vitest'
import { usePageQuery } from './usePageQuery'

enableAutoUnmount(afterEach)

/** Two kept pages; the way to the second one takes as long as the test likes. */
async function openPage(mayLeave: () => boolean | Promise<boolean> = () => true) {
  let writeQuery: ReturnType<typeof usePageQuery> | undefined
  let arrive: (page: object) => void = () => {}
  const Page = {
    setup() {
      writeQuery = usePageQuery()
      // Registered after usePageQuery, so the composable's own leave guard notes the way out
      // before mayLeave is asked; the last test depends on this order.
      onBeforeRouteLeave(mayLeave)
      return () => h('p')
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/list', component: Page },
      { path: '/next', component: () => new Promise<object>((done) => (arrive = done)) },
    ],
  })
  // Comes before mount, as usePageQuery takes the matched route record during setup.
  await router.push('/list?tab=1#top')
  const kept = ({ Component }: { Component: object }) => h(KeepAlive, () => Component && h(Component))
  mount(() => h(RouterView, null, { default: kept }), { global: { plugins: [router] } })
  if (!writeQuery) throw new Error('no page')
  return {
    router,
    search: (q: string) => writeQuery?.((query) => ({ ...query, q })),
    arrive: () => arrive({ render: () => h('b') }),
    address: () => router.currentRoute.value.fullPath,
  }
}

/**
 * Longer than the zero timeout with which a write begins, so a write started before it has reached
 * its wait.
 */
const turn = () => new Promise((done) => setTimeout(done, 5))

test('writes follow each other, and each builds on the one before', async () => {
  const { search, address } = await openPage()
  const both = [search('a'), search('b')]
  expect(address()).toBe('/list?tab=1#top')
  expect(await Promise.all(both)).toEqual([true, true])
  expect(address()).toBe('/list?tab=1&q=b#top')
})

test('a way out taken in the same turn, or long before, arrives, and the write falls away', async () => {
  const { router, search, arrive, address } = await openPage()
  const early = search('a')
  const wayOut = router.push('/next')
  await turn()
  const late = search('b')
  await turn()
  arrive()
  expect([await wayOut, await early, await late]).toEqual([undefined, false, false])
  expect(address()).toBe('/next')
  // The page is kept behind this one, whose address is none of its business.
  expect(await search('c')).toBe(false)
  // The path is read at the call and so already is /next; the differing route record is what turns
  // this write down.
  expect(address()).toBe('/next')
})

test('a merchant who stays after all finds the write done', async () => {
  let answer: (mayLeave: boolean) => void = () => {}
  const { router, search, address } = await openPage(() => new Promise((done) => (answer = done)))
  const wayOut = router.push('/next')
  // Lets the leave guard run first, so that answer holds the real resolver when it is called.
  await turn()
  const write = search('a')
  await turn()
  expect(address()).toBe('/list?tab=1#top')
  answer(false)
  expect([await write, (await wayOut) instanceof Error]).toEqual([true, true])
  expect(address()).toBe('/list?tab=1&q=a#top')
})
