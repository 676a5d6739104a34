import { computed, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { listStoreProducts } from '../api'
import { useProductList } from '../useProductList'
import type { CatalogMessage, CatalogSheet, CatalogVisit } from './catalogVisit'
import { useBulkActions } from './useBulkActions'
import { useCategories } from './useCategories'
import { useKeptPlace } from './useKeptPlace'

/** The products of one store: which store, which of its products, and what can be done with them. */
export function useProductCatalog() {
  const route = useRoute()
  const router = useRouter()
  const writeQuery = usePageQuery()
  const user = useUserStore()
  const context = useContextStore()

  /** 0 while none is chosen. */
  const storeId = ref(0)
  const categoryId = ref(0)
  const storeError = ref<'' | 'prod.storeFailed' | 'prod.storeUnavailable'>('')
  const isStarting = ref(true)
  const isBusy = ref(false)
  const sheet = ref<CatalogSheet>('')
  const message = ref<CatalogMessage | null>(null)

  const isStoreKnown = (id: number) => context.stores.some((store) => store.id === id)
  const hasStore = computed(() => isStoreKnown(storeId.value) && !storeError.value && !isStarting.value)

  const begin = latestWins()
  let isThisVisit = begin()

  const write: CatalogVisit['write'] = async (work) => {
    if (isBusy.value || !hasStore.value) return
    const isHere = isThisVisit
    isBusy.value = true
    try {
      await work(isHere)
    } finally {
      if (isHere()) isBusy.value = false
    }
  }

  const list = useProductList(
    (query) => listStoreProducts(storeId.value, { ...query, categoryId: categoryId.value }),
    (product) => product.storeId === storeId.value,
  )
  const visit: CatalogVisit = {
    storeId,
    categoryId,
    sheet,
    message,
    write,
    async reloadProducts() {
      bulk.selected.value = []
      // Between two stores there is nothing to read.
      if (storeId.value) await list.reload()
    },
  }
  const categories = useCategories(visit)
  const bulk = useBulkActions(visit, list.products, categories)
  const keptPlace = useKeptPlace(() => ({
    storeId: storeId.value,
    categoryId: categoryId.value,
    keyword: list.keyword.value,
    rows: list.products.value.length,
  }))

  /** The store that the address names, else the one that the merchant chose last; 0 for none. */
  function wantedStore(): number {
    const asked = route.query.storeId
    return Number(asked ? asked : context.currentStoreId) || 0
  }

  async function initialize(): Promise<void> {
    const isHere = begin()
    isThisVisit = isHere
    isStarting.value = true
    isBusy.value = false
    storeId.value = 0
    storeError.value = ''
    sheet.value = ''
    message.value = null
    list.reset()
    categories.reset()
    bulk.reset()

    const stores = context.loadStores(true, { silent: true })
    // Whoever comes back need not wait for what is known.
    if (!isStoreKnown(wantedStore())) await stores
    if (!isHere()) return
    const wanted = wantedStore()
    if (isStoreKnown(wanted)) storeId.value = wanted
    else if (context.storesError) storeError.value = 'prod.storeFailed'
    else if (wanted) storeError.value = 'prod.storeUnavailable'
    isStarting.value = false
    if (!hasStore.value) return

    context.selectStore(wanted)
    const place = keptPlace.read()
    categoryId.value = place?.categoryId ?? (Number(route.query.categoryId) || 0)
    list.keyword.value = list.searchInput.value = place?.keyword ?? ''
    void categories.loadCategories()
    void list.show(place?.rows)
    await stores
    if (isHere() && !isStoreKnown(wanted)) storeError.value = 'prod.storeUnavailable'
  }
  // After the page has been drawn anew: when the address leads elsewhere, the page is gone by then.
  watch([() => user.userInfo?.id, () => route.query.storeId], () => user.userInfo && initialize(), {
    flush: 'post',
  })
  void initialize()

  function selectStore(id: number): void {
    if (isBusy.value || !isStoreKnown(id)) return
    context.selectStore(id)
    void writeQuery(({ categoryId: _, ...query }) => ({ ...query, storeId: String(id) }))
  }

  function selectCategory(id: number): void {
    if (isBusy.value || id === categoryId.value) return
    categoryId.value = id
    bulk.selected.value = []
    void list.show()
  }

  function search(): void {
    bulk.selected.value = []
    void list.search()
  }

  function addProduct(): void {
    if (!hasStore.value) return
    const query = { storeId: storeId.value, ...(categoryId.value ? { categoryId: categoryId.value } : {}) }
    void router.push({ path: '/product/create', query })
  }

  return {
    shop: { storeId, storeError, isStarting, hasStore, initialize, selectStore },
    filter: { categoryId, selectCategory, search },
    list,
    categories,
    bulk,
    addProduct,
    /** What the page does, asks and says just now. */
    isBusy,
    sheet,
    message,
  }
}
