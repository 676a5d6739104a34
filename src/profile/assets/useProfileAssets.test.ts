/*
 * Mounts the profile's asset state in a real router under KeepAlive, with `apiClient.get` answered
 * from memory, and checks which requests go out and what the lists then show. `openTab` sets up
 * the page for a test and hands back its state, a service that can be changed or broken midway,
 * and the recorded calls. Reading the calls also empties the record, so an expectation covers just
 * what was asked since the last reading.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, KeepAlive } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { signInAs } from '@/core/stores/signInAs'
import { outcomes } from '@/generation/followOutcomes'
import { useProfileAssets, type ProfileAssets } from './useProfileAssets'

enableAutoUnmount(afterEach)
beforeEach(() => {
  signInAs(1)
  vi.stubGlobal('scrollTo', vi.fn())
})

/**
 * Lets 30 ms of real time pass first, so that work waiting behind a short timer is done as well.
 */
const settle = async () => {
  await new Promise((done) => setTimeout(done, 30))
  await flushPromises()
}

/** A merchant with stores 1 and 2 and 45 ads, on a phone that opens the tab at `address`. */
async function openTab(address = '/profile', broken = /^$/, hanging = /^$/) {
  // `broken` is looked up at every request, so a test can take the network away and give it back.
  // The default pattern matches no path that has any characters.
  const service = { broken, ads: Array.from({ length: 45 }, (_, index) => ({ id: index + 1 })) }
  const calls: string[] = []
  vi.spyOn(apiClient, 'get').mockImplementation((path, options) => {
    const { page = 1, pageSize = 20, ...filter } = (options?.params ?? {}) as Record<string, number>
    // Reads of a single row, which only fetch a total, and reads of the stores stay out of the
    // record.
    if (pageSize !== 1 && path !== '/stores') {
      // Filters that are 0, empty or undefined are left out: page 1 of the ads with storeId 2 and
      // no keyword is noted as "/ads 1×20 storeId 2".
      const narrowed = Object.entries(filter).filter(([, value]) => value)
      calls.push([path, `${page}×${pageSize}`, ...narrowed.flat()].join(' '))
    }
    if (hanging.test(path)) return new Promise(() => {})
    if (service.broken.test(path)) return Promise.reject(new Error('away'))
    // Products are answered with the ads too; the tests look only at the calls for them.
    const rows = path === '/stores' ? [{ id: 1 }, { id: 2 }] : service.ads
    const list = rows.slice((page - 1) * pageSize, page * pageSize)
    return Promise.resolve({ code: 0, message: '', data: { list, total: rows.length } } as never)
  })
  let assets: ProfileAssets | undefined
  const Profile = { setup: () => ((assets = useProfileAssets()), () => h('p')) }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/profile', component: Profile },
      { path: '/devices', component: { render: () => h('b') } },
    ],
  })
  await router.push(address)
  // KeepAlive keeps the page's state while another route is shown, so coming back activates the
  // same instance instead of running setup again.
  const kept = ({ Component }: { Component: object }) => h(KeepAlive, () => Component && h(Component))
  mount(() => h(RouterView, null, { default: kept }), { global: { plugins: [router] } })
  await settle()
  if (!assets) throw new Error('no page')
  return {
    assets,
    service,
    router,
    calls: () => calls.splice(0),
    go: async (to: string) => {
      await router.push(to)
      await settle()
    },
  }
}

it('stays with all stores after a deletion and when the merchant comes back', async () => {
  const { assets, service, calls, go } = await openTab()
  expect([assets.view.storeId.value, calls()]).toEqual([1, ['/ads 1×20 storeId 1']])
  assets.view.selectStore(0)
  await settle()
  expect(calls()).toEqual(['/ads 1×20'])

  service.ads.shift()
  assets.dropAd(1)
  expect([assets.ads.total.value, assets.totals.value.ads]).toEqual([44, 44])
  await assets.refresh()
  // The other page's address names a store as well, which must not reach the view that is being
  // left.
  await go('/devices?storeId=2')
  expect(assets.view.storeId.value).toBeNull()
  await go('/profile')
  // The refresh and the return may both read the first page. The set leaves open how often, but
  // admits no call that names a store.
  expect([assets.view.storeId.value, new Set(calls())]).toEqual([null, new Set(['/ads 1×20'])])
})

it('shows what became of an ad as soon as that is known', async () => {
  const { assets, service, calls } = await openTab('/profile?storeId=all')
  calls()
  service.ads.unshift({ id: 99 })
  outcomes.value++
  await settle()
  expect([assets.ads.rows.value[0]?.id, calls()]).toEqual([99, ['/ads 1×20']])
})

it('calls a store unavailable once the stores are known, and shows nothing in its place', async () => {
  // Every path fails, the stores included, so nothing can tell yet whether store 999 exists.
  const { assets, service, calls } = await openTab('/profile?storeId=999', /./)
  expect(assets.view.unavailableStore.value).toBe(false)
  service.broken = /^$/
  await assets.refresh()
  // The first refresh began with the stores unknown, so its calls are set aside; the second must
  // ask for no rows.
  calls()
  await assets.refresh()
  await settle()
  expect([assets.view.unavailableStore.value, assets.view.storeId.value, calls()]).toEqual([true, null, []])
  assets.view.selectStore(2)
  await settle()
  expect([assets.view.unavailableStore.value, calls()]).toEqual([false, ['/ads 1×20 storeId 2']])
})

it('shows the ads while the stores hang', async () => {
  // "All stores" needs no knowledge of the stores, so a read of them that never ends holds up
  // nothing.
  const { assets } = await openTab('/profile?storeId=all', undefined, /stores/)
  expect(assets.ads.rows.value).toHaveLength(20)
})

it('reads on where the list ended, and brings all of it back in one request', async () => {
  const { assets, service, calls, go } = await openTab('/profile?storeId=all')
  const { rows, hasMore, state, loadMore } = assets.ads
  service.broken = /ads/
  await loadMore()
  expect([rows.value.length, state.value]).toEqual([20, 'failed'])
  service.broken = /^$/
  // Somebody has added an ad meanwhile: the last one moves to the next page.
  service.ads.unshift({ id: 99 })
  await loadMore()
  await settle()
  await loadMore()
  // With 99 in front, page 2 brings ids 20 to 39 and page 3 ids 40 to 45. The repeated 20 is shown
  // once, and 99 itself is still missing: 45 rows of 46.
  expect(rows.value.map(({ id }) => id)).toEqual(Array.from({ length: 45 }, (_, index) => index + 1))
  expect([hasMore.value, calls()]).toEqual([true, ['/ads 1×20', '/ads 2×20', '/ads 2×20', '/ads 3×20']])

  await go('/devices')
  service.broken = /ads/
  await go('/profile')
  expect([rows.value.length, state.value]).toEqual([45, 'failed'])
  service.broken = /^$/
  await loadMore()
  await settle()
  // 45 rows take three pages of 20, hence one request for 60. After its failure `loadMore` repeats
  // that request instead of asking for a fourth page.
  expect([rows.value.length, calls()]).toEqual([46, ['/ads 1×60', '/ads 1×60']])
})

it('reads what has failed again by itself once the network is back', async () => {
  const { assets, service } = await openTab('/profile?storeId=all', /ads/)
  expect(assets.ads.state.value).toBe('failed')
  service.broken = /^$/
  window.dispatchEvent(new Event('online'))
  await settle()
  expect([assets.ads.state.value, assets.ads.rows.value.length]).toEqual(['ready', 20])
})

it('forgets a search with its tab and a category with its store', async () => {
  const { assets, calls } = await openTab()
  assets.view.showTab('products')
  assets.filter.keyword.value = ' tea '
  assets.filter.categoryId.value = 7
  await settle()
  // The record still holds the ads read on opening, so only the last call counts.
  expect(calls().at(-1)).toBe('/stores/1/products 1×20 keyword tea categoryId 7')
  assets.view.selectStore(2)
  await settle()
  expect(calls()).toEqual(['/stores/2/products 1×20 keyword tea'])
  assets.view.showTab('ads')
  await settle()
  expect(calls()).toEqual(['/ads 1×20 storeId 2'])
})
