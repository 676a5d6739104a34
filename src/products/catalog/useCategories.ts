import { ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import {
  addCategory,
  countProductsByCategory,
  readStoreCategories,
  removeCategory,
  renameCategory,
} from '../categories'
import type { ProductCategory } from '../categoryRecord'
import type { CatalogVisit } from './catalogVisit'

export type Categories = ReturnType<typeof useCategories>

/** The categories of the store that is shown: to choose from, to name, to delete. */
export function useCategories({ storeId, categoryId, sheet, message, write, reloadProducts }: CatalogVisit) {
  const { t } = useI18n()
  const categories = ref<ProductCategory[]>([])
  const hasFailed = ref(false)
  /** Null where a category's products have not been counted. */
  const counts = ref<ReadonlyMap<number, number | null>>(new Map())
  /** Null for a new one. */
  const editing = ref<ProductCategory | null>(null)

  const beginLoad = latestWins()
  const beginCount = latestWins()

  function reset(): void {
    beginLoad()
    beginCount()
    categories.value = []
    hasFailed.value = false
  }

  async function loadCategories(): Promise<void> {
    const store = storeId.value
    if (!store) return
    const isCurrent = beginLoad()
    hasFailed.value = false
    try {
      const found = await readStoreCategories(store)
      if (!isCurrent()) return
      categories.value = found
      if (!categoryId.value || categories.value.some(({ id }) => id === categoryId.value)) return
      categoryId.value = 0
      void reloadProducts()
    } catch {
      if (isCurrent()) hasFailed.value = true
    }
  }

  async function countProducts(): Promise<void> {
    const isCurrent = beginCount()
    const ids = categories.value.map(({ id }) => id)
    const counted = await countProductsByCategory(storeId.value, ids, isCurrent)
    if (isCurrent()) counts.value = counted
  }

  async function retryCategories(): Promise<void> {
    await loadCategories()
    if (hasFailed.value) return
    if (sheet.value === 'categories') void countProducts()
    await reloadProducts()
  }

  function openCategories(): void {
    counts.value = new Map()
    sheet.value = 'categories'
    void countProducts()
  }

  function editCategory(category: ProductCategory | null): void {
    editing.value = category
    sheet.value = 'category'
  }

  /** The merchant goes on once the new list is there; its numbers and the products follow. */
  async function showChange(isHere: () => boolean): Promise<void> {
    await loadCategories()
    if (!isHere()) return
    sheet.value = 'categories'
    void countProducts()
    void reloadProducts()
  }

  /** Both reject when it failed, for the sheet that asked. */
  function saveCategory(name: string): Promise<void> {
    return write(async (isHere) => {
      const category = editing.value
      if (name === category?.name) {
        sheet.value = 'categories'
        return
      }
      await (category ? renameCategory(category, name) : addCategory(storeId.value, name))
      if (isHere()) await showChange(isHere)
    })
  }

  function deleteCategory(category: ProductCategory): Promise<void> {
    return write(async (isHere) => {
      await removeCategory(category)
      if (!isHere()) return
      message.value = { tone: 'success', text: t('prod.categoryDeleted') }
      await showChange(isHere)
    })
  }

  return {
    categories,
    hasFailed,
    counts,
    editing,
    reset,
    loadCategories,
    retryCategories,
    openCategories,
    editCategory,
    saveCategory,
    deleteCategory,
  }
}
