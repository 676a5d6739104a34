import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { useContextStore } from '@/core/stores/context'
import { listAllProducts, loadStoreCategories } from '@/products/allProducts'
import type { ProductCategory } from '@/products/categoryRecord'
import type { Product } from '@/products/productRecord'
import { matchesTerm } from './productCategories'

/** One store's id, or all stores. */
export type ProductScope = 'all' | number

interface ScopeProducts {
  products: Product[]
  /** There are more than could be read. */
  isCapped: boolean
  categories: ProductCategory[]
}

const byId = <Row extends { id: number }>(rows: readonly Row[]) => rows.map((row) => [row.id, row] as const)

/** The products of a scope, each read once, and what is known of those that were picked elsewhere. */
export function usePickerProducts(scope: Ref<ProductScope>, searchText: Ref<string>) {
  const context = useContextStore()
  const isWanted = latestWins()()
  const scopes = shallowReactive(new Map<ProductScope, ScopeProducts | 'loading' | 'failed'>())
  /** All that came since the picker was opened. */
  const products = shallowRef<ReadonlyMap<number, Product>>(new Map())
  const categories = shallowRef<ReadonlyMap<number, ProductCategory>>(new Map())

  const readings = new Map<number, Promise<ProductCategory[]>>()
  function categoriesOfStore(storeId: number): Promise<ProductCategory[]> {
    const reading = readings.get(storeId) ?? loadStoreCategories(storeId)
    readings.set(storeId, reading)
    return reading
  }

  async function readCategories(id: ProductScope): Promise<ProductCategory[]> {
    const storeIds =
      id === 'all' ? (await context.loadStores(false, { silent: true })).map((one) => one.id) : [id]
    const lists = await inGroups(storeIds, categoriesOfStore)
    const found = lists.flatMap((list) => (list.status === 'fulfilled' ? list.value : []))
    categories.value = new Map([...categories.value, ...byId(found)])
    return found
  }

  const listOf = (id: ProductScope, keyword = '') =>
    listAllProducts(id === 'all' ? 0 : id, keyword, { silent: true })

  function remember(found: readonly Product[]): void {
    products.value = new Map([...products.value, ...byId(found)])
  }

  async function load(): Promise<void> {
    const id = scope.value
    const known = scopes.get(id)
    if (known && known !== 'failed') return
    scopes.set(id, 'loading')
    try {
      const [{ list, capped }, found] = await Promise.all([listOf(id), readCategories(id)])
      if (!isWanted()) return
      remember(list)
      scopes.set(id, { products: list, isCapped: capped, categories: found })
    } catch {
      if (isWanted()) scopes.set(id, 'failed')
    }
  }

  const loaded = computed(() => {
    const known = scopes.get(scope.value)
    return typeof known === 'object' ? known : null
  })

  // Where a store has more than could be read, the service searches the rest.
  const term = computed(() => searchText.value.trim().toLocaleLowerCase())
  const searchKey = computed(() =>
    loaded.value?.isCapped && term.value ? `${scope.value}|${term.value}` : '',
  )
  const found = shallowRef<{ key: string; products: Product[] }>({ key: '', products: [] })
  const failedSearch = ref('')

  async function search(): Promise<void> {
    const key = searchKey.value
    if (!key || key === found.value.key) return
    failedSearch.value = ''
    const isCurrent = () => isWanted() && key === searchKey.value
    try {
      const { list } = await listOf(scope.value, searchText.value.trim())
      if (!isCurrent()) return
      remember(list)
      found.value = { key, products: list }
    } catch {
      if (isCurrent()) failedSearch.value = key
    }
  }
  watch(searchKey, whenTypingRests(search).typed)

  /** A name in the store's words, or the empty text. */
  function categoryOf(product: Product): string {
    const known = products.value.get(product.id)
    const name = known?.category?.name || product.category?.name
    return (name || categories.value.get(product.categoryId ?? 0)?.name || '').trim()
  }

  const listed = computed(() => {
    const own = loaded.value?.products ?? []
    if (!searchKey.value || found.value.key !== searchKey.value) return own
    const ids = new Set(own.map(({ id }) => id))
    return [...own, ...found.value.products.filter(({ id }) => !ids.has(id))]
  })

  return {
    state: computed(() => {
      const known = scopes.get(scope.value) ?? 'loading'
      return typeof known === 'object' ? 'ready' : known
    }),
    searchState: computed(() => {
      if (searchKey.value === found.value.key || !searchKey.value) return 'ready'
      return failedSearch.value === searchKey.value ? 'failed' : 'loading'
    }),
    loaded,
    listed,
    visible: computed(() =>
      term.value
        ? listed.value.filter((product) => matchesTerm(product, categoryOf(product), term.value))
        : listed.value,
    ),
    categoryOf,
    /** Who sells it; empty for a product that nobody has looked at since the picker was opened. */
    storeNameOf({ id }: Pick<Product, 'id'>): string {
      const known = products.value.get(id)
      return context.stores.find((store) => store.id === known?.storeId)?.name ?? known?.store?.name ?? ''
    },
    /** A pick of earlier days knows little of its product. */
    completed(product: Product): Product {
      const known = products.value.get(product.id)
      const category = product.category ?? known?.category ?? categories.value.get(product.categoryId ?? 0)
      return { ...product, storeId: known?.storeId ?? product.storeId, ...(category && { category }) }
    },
    load,
    search,
    readCategories,
  }
}
