import { ref } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { addCategory, readStoreCategories } from '../categories'
import type { ProductCategory } from '../categoryRecord'

/** The categories of the store that a product belongs to. */
export function useStoreCategories(storeId: () => number) {
  const begin = latestWins()
  const list = ref<ProductCategory[]>([])
  const loading = ref(false)
  const failed = ref(false)
  const adding = ref(false)

  /** Without a store there are none; what is still on its way is then dropped. */
  async function load(): Promise<void> {
    const isCurrent = begin()
    const store = storeId()
    list.value = []
    failed.value = false
    loading.value = store > 0
    if (!store) return
    try {
      const found = await readStoreCategories(store, { silent: true })
      if (isCurrent()) list.value = found
    } catch (failure) {
      // A store that a colleague has deleted has none.
      if (isCurrent()) failed.value = errorCode(failure) !== 404
    } finally {
      if (isCurrent()) loading.value = false
    }
  }

  /** Gives the new category's id, or 0. */
  async function add(name: string): Promise<number> {
    const store = storeId()
    adding.value = true
    try {
      const id = await addCategory(store, name)
      if (store === storeId()) await load()
      return id
    } finally {
      adding.value = false
    }
  }

  return { list, loading, failed, adding, load, add }
}
