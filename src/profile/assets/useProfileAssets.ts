/*
 * Joins the view, the filters, the two lists and the account's totals into one state for the
 * profile. A change of tab, store or filter gives a list another scope, and the list then reads by
 * itself; the list of a hidden tab has a null scope and asks for nothing. `refresh` reads the
 * lists, stores and totals anew.
 */
import { computed, onDeactivated, ref, watch } from 'vue'
import { listShownWorks } from '@/ads/shownWork'
import { restoredAds } from '@/ads/trash/restoredAds'
import { listAds } from '@/core/api/ads'
import { COUNT_ONLY, readTotal } from '@/core/api/readPages'
import { latestWins } from '@/core/async/latestWins'
import type { PagedList } from '@/core/http/client'
import type { ApiEnvelope } from '@/core/http/errors'
import { useContextStore } from '@/core/stores/context'
import { followOutcomes } from '@/generation/followOutcomes'
import { listProducts, listStoreProducts } from '@/products/api'
import { useAssetList } from './useAssetList'
import { useProfileView } from './useProfileView'

/** Everything that is the merchant's: what of it is shown, the lists, and how much there is in the whole account. */
export function useProfileAssets() {
  const context = useContextStore()
  const view = useProfileView()
  const { tab, storeId, unavailableStore, isScopeKnown, isActive } = view

  const keyword = ref('')
  // Runs at once, so the new tab's first request goes out without the old keyword, and a keyword
  // set right after the change of tab is not wiped.
  watch(tab, () => (keyword.value = ''), { flush: 'sync' })
  /** The merchant has opened the search field, which stays for the next tab. */
  const isSearchOpen = ref(false)
  const categoryId = ref(0)
  // A category belongs to one store, so its id means nothing in the next.
  watch(storeId, () => (categoryId.value = 0), { flush: 'sync' })

  const scopeOf = (list: 'ads' | 'products') => () => {
    if (tab.value !== list || unavailableStore.value || !isScopeKnown.value) return null
    const store = storeId.value ?? 0
    // Ads, and products of all stores, are never narrowed by category, whatever was chosen.
    const category = list === 'products' && store ? categoryId.value : 0
    return { storeId: store, keyword: keyword.value.trim(), categoryId: category }
  }
  const ads = useAssetList(scopeOf('ads'), isActive, ({ keyword, storeId }, page) =>
    listShownWorks({ ...page, keyword: keyword || undefined, storeId: storeId || undefined }),
  )
  const products = useAssetList(scopeOf('products'), isActive, ({ keyword, storeId, categoryId }, page) =>
    storeId
      ? listStoreProducts(storeId, { ...page, keyword, categoryId })
      : listProducts({ ...page, keyword }),
  )

  /** Of the whole account: undefined until it has been read, and null where it could not be. */
  const totals = ref<Partial<Record<'ads' | 'products', number | null>>>({})
  const begin = latestWins()

  async function refresh(): Promise<void> {
    const isCurrent = begin()
    async function count(list: 'ads' | 'products', answer: Promise<ApiEnvelope<PagedList<unknown>>>) {
      const total = await readTotal(answer)
      if (isCurrent()) totals.value[list] = total
    }
    // These only raise a counter, so the promise of `refresh` does not wait for the lists.
    ads.reload()
    products.reload()
    await Promise.all([
      context.loadStores(true, { silent: true }),
      count('ads', listAds(COUNT_ONLY)),
      count('products', listProducts(COUNT_ONLY)),
    ])
  }
  followOutcomes(refresh)
  watch(restoredAds, () => isActive.value && void refresh())
  // Starts a turn that nobody uses, so that totals still on their way are not written after the
  // page is left.
  onDeactivated(begin)

  return {
    view,
    filter: { keyword, isSearchOpen, categoryId },
    ads,
    products,
    totals: computed(() => totals.value),
    totalsFailed: computed(() => Object.values(totals.value).includes(null)),
    refresh,

    dropAd(id: number): void {
      ads.drop(id)
      // Only a known total above 0 goes down, as from 45 to 44; undefined, null and 0 stay as they
      // are.
      totals.value.ads &&= totals.value.ads - 1
    },
  }
}

export type ProfileAssets = ReturnType<typeof useProfileAssets>
