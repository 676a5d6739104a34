import { ref, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import {
  addCategory,
  countProductsByCategory,
  readStoreCategories,
  removeCategory,
} from '@/products/categories'
import type { ProductCategory } from '@/products/categoryRecord'

/** The categories of a store and how many products each has. Without a store, or out of sight, nothing is read. */
export function useCountedCategories(storeId: () => number | null) {
  const list = ref<readonly ProductCategory[]>([])
  /** By category id, 0 for the whole store; null where the number could not be read. */
  const counts = ref<ReadonlyMap<number, number | null>>(new Map())
  const failed = ref(false)
  const begin = latestWins()
  let shownStore: number | null = null

  async function load(): Promise<void> {
    const isCurrent = begin()
    const store = storeId()
    if (!store) return
    if (store !== shownStore) {
      shownStore = store
      list.value = []
      counts.value = new Map()
    }
    failed.value = false
    try {
      const found = await readStoreCategories(store)
      if (!isCurrent()) return
      list.value = found
      void countProducts(store, isCurrent)
    } catch {
      if (isCurrent()) failed.value = true
    }
  }

  async function countProducts(store: number, isCurrent: () => boolean): Promise<void> {
    const ids = list.value.map(({ id }) => id)
    const found = await countProductsByCategory(store, [0, ...ids], isCurrent)
    if (isCurrent()) counts.value = found
  }
  watch(storeId, load, { immediate: true })
  watch(comebacks, () => (failed.value || [...counts.value.values()].includes(null)) && load())

  return {
    list,
    counts,
    failed,
    load,

    /** Gives the id of the new category, or 0. */
    async add(name: string): Promise<number> {
      const store = storeId()
      if (!store) throw new Error('store_required')
      const id = await addCategory(store, name)
      await load()
      return id
    },

    async remove(category: ProductCategory): Promise<void> {
      await removeCategory(category)
      await load()
    },
  }
}

export type CountedCategories = ReturnType<typeof useCountedCategories>
