import { computed, onActivated, onDeactivated, ref, watch } from 'vue'
import { listAds } from '@/core/api/ads'
import { listProducts, listStoreProducts } from '@/core/api/products'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'
import { validCount } from './assetPages'
import { useAssetList } from './useAssetList'
import { useProfileView } from './useProfileView'

const COUNT_ONLY = { page: 1, pageSize: 1 }

/** Everything that is the merchant's: what of it is shown, the lists, and how much there is in the whole account. */
export function useProfileAssets() {
  const context = useContextStore()
  const view = useProfileView()
  const { tab, storeId, unavailableStore } = view
  // Which store the merchant chose last may be known before the store itself.
  let areStoresRead = false
  const mayLoad = () => view.isActive.value && areStoresRead

  const keyword = ref('')
  watch(tab, () => (keyword.value = ''), { flush: 'sync' })
  /** The merchant has opened the search field, which stays for the next tab. */
  const searchOpen = ref(false)
  const categoryId = ref(0)
  watch(storeId, () => (categoryId.value = 0), { flush: 'sync' })

  const scopeOf = (list: 'ads' | 'products') => () => {
    if (tab.value !== list || unavailableStore.value) return null
    const store = storeId.value ?? 0
    const category = list === 'products' && store ? categoryId.value : 0
    return { storeId: store, keyword: keyword.value.trim(), categoryId: category }
  }
  const ads = useAssetList(scopeOf('ads'), mayLoad, (scope, page) =>
    listAds({ ...page, keyword: scope.keyword || undefined, storeId: scope.storeId || undefined }),
  )
  const products = useAssetList(scopeOf('products'), mayLoad, (scope, page) =>
    scope.storeId
      ? listStoreProducts(scope.storeId, { ...page, keyword: scope.keyword, categoryId: scope.categoryId })
      : listProducts({ ...page, keyword: scope.keyword }),
  )

  /** Of the whole account; null while unknown. */
  const totals = ref<Record<'ads' | 'products', number | null>>({ ads: null, products: null })
  const totalsFailed = ref(false)
  const begin = latestWins()

  async function refresh(): Promise<void> {
    const isCurrent = begin()
    const stores = context.loadStores(true, { silent: true })
    /** One that hangs does not keep the other back. */
    async function readTotal(
      list: 'ads' | 'products',
      answer: ReturnType<typeof listAds | typeof listProducts>,
    ) {
      const total = await answer.then(
        ({ data }) => validCount(data?.total),
        () => null,
      )
      if (isCurrent()) totals.value[list] = total
      return total
    }
    const counts = Promise.all([
      readTotal('ads', listAds(COUNT_ONLY)),
      readTotal('products', listProducts(COUNT_ONLY)),
    ])
    if (!context.storesLoaded) await stores
    if (!isCurrent()) return
    areStoresRead = true
    ads.reload()
    products.reload()

    const read = await counts
    if (!isCurrent()) return
    totalsFailed.value = read.includes(null)
    await stores
  }
  onActivated(refresh)
  onDeactivated(begin)

  return {
    ...view,
    keyword,
    searchOpen,
    categoryId,
    ads,
    products,
    totals: computed(() => totals.value),
    totalsFailed,
    refresh,

    dropAd(id: number): void {
      ads.drop(id)
      totals.value.ads &&= totals.value.ads - 1
    },
  }
}

export type ProfileAssets = ReturnType<typeof useProfileAssets>
