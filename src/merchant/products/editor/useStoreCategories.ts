import { ref } from 'vue'
import { listStoreCategories, type ProductCategory } from '@/core/api/productCategories'
import { latestWins } from '@/core/async/latestWins'
import { addCategory, checkCategoryName, clientErrorText } from '../categories'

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
      const { data } = await listStoreCategories(store, { silent: true })
      if (isCurrent()) list.value = (data ?? []).filter((category) => category.storeId === store)
    } catch {
      if (isCurrent()) failed.value = true
    } finally {
      if (isCurrent()) loading.value = false
    }
  }

  /** Gives the new category's id, else why there is none: the key of a text, or the service's words. */
  async function add(name: string, isStillShown: () => boolean): Promise<number | string> {
    const store = storeId()
    if (!store) return 'prod.categorySaveFailed'
    const problem = checkCategoryName(name, list.value)
    if (problem) return problem
    adding.value = true
    const isCurrent = () => isStillShown() && storeId() === store
    try {
      const id = await addCategory(store, name.trim())
      if (isCurrent()) await load()
      return isCurrent() ? id : 'prod.categorySaveFailed'
    } catch (failure) {
      return clientErrorText(failure, 'prod.categorySaveFailed')
    } finally {
      if (isStillShown()) adding.value = false
    }
  }

  return { list, loading, failed, adding, load, add }
}
