import { computed, ref, shallowReactive, shallowRef, watch, type Ref } from 'vue'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { listAllProducts, loadStoreCategories } from '@/products/allProducts'
import type { ProductCategory } from '@/products/categoryRecord'
import type { Product } from '@/products/productRecord'
import { matchesTerm } from './productCategories'

/** One store's id, or all stores. */
export type ProductScope = 'all' | number

interface ScopeProducts {
  products: readonly Product[]
  /** There are more than could be read. */
  isCapped: boolean
  /** What comes after the first products. */
  rest: 'loading' | 'failed' | 'ready'
}

/** What the picker had when it stood open last, by merchant and scope. It is shown while it is read again. */
const kept = new Map<string, ScopeProducts>()

const byId = <Row extends { id: number }>(rows: readonly Row[]) => rows.map((row) => [row.id, row] as const)

/** The products of a scope, each read once, and what is known of those that were picked elsewhere. */
export function usePickerProducts(scope: Ref<ProductScope>, searchText: Ref<string>) {
  const context = useContextStore()
  const userId = useUserStore().userInfo?.id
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

  async function readCategories(id: ProductScope): Promise<void> {
    const storeIds =
      id === 'all' ? (await context.loadStores(false, { silent: true })).map((one) => one.id) : [id]
    const lists = await inGroups(storeIds, categoriesOfStore)
    const found = lists.flatMap((list) => (list.status === 'fulfilled' ? list.value : []))
    categories.value = new Map([...categories.value, ...byId(found)])
  }

  const listOf = (id: ProductScope, keyword: string, showFirst?: (first: Product[]) => void) =>
    listAllProducts(id === 'all' ? 0 : id, keyword, { silent: true }, showFirst)

  function remember(found: readonly Product[]): void {
    products.value = new Map([...products.value, ...byId(found)])
  }

  function show(id: ProductScope, list: ScopeProducts): void {
    remember(list.products)
    scopes.set(id, list)
  }

  async function readProducts(id: ProductScope): Promise<void> {
    const key = `${userId}|${id}`
    const known = kept.get(key)
    const come = scopes.get(id)
    if (known) show(id, known)
    else scopes.set(id, typeof come === 'object' ? { ...come, rest: 'loading' } : 'loading')
    try {
      const { list, capped } = await listOf(id, '', (products) => {
        if (isWanted() && !known) show(id, { products, isCapped: false, rest: 'loading' })
      })
      if (!isWanted()) return
      const all = { products: list, isCapped: capped, rest: 'ready' } as const
      kept.set(key, all)
      show(id, all)
    } catch {
      if (!isWanted()) return
      asked.delete(id)
      const shown = scopes.get(id)
      // A kept list does: what has changed since is told before anything is generated.
      if (!known) scopes.set(id, typeof shown === 'object' ? { ...shown, rest: 'failed' } : 'failed')
    }
  }

  const asked = new Set<ProductScope>()
  async function load(): Promise<void> {
    const id = scope.value
    if (asked.has(id)) return
    asked.add(id)
    await Promise.all([readProducts(id), readCategories(id)])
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
    /** Of what is still to come: the other products, or what the service finds. */
    restState: computed(() => {
      if (loaded.value && loaded.value.rest !== 'ready') return loaded.value.rest
      if (searchKey.value === found.value.key || !searchKey.value) return 'ready'
      return failedSearch.value === searchKey.value ? 'failed' : 'loading'
    }),
    loaded,
    categoryNames: computed(() =>
      [...categories.value.values()]
        .filter(({ storeId }) => scope.value === 'all' || storeId === scope.value)
        .map(({ name }) => name.trim()),
    ),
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
    /** As the shop has it now. */
    newest: (product: Product) => products.value.get(product.id) ?? product,
    load,
    loadRest: () => Promise.all([load(), search()]),
    readCategories,
  }
}
