import { ref, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { changeErrorText } from '@/core/async/applyChange'
import { isRefused } from '@/core/http/errors'
import { isProductNotFound } from '../api'
import type { Product } from '../productRecord'
import type { CatalogVisit } from './catalogVisit'
import { deleteProducts, gotAnswer, moveProducts } from './changeProducts'
import type { Categories } from './useCategories'

export type BulkActions = ReturnType<typeof useBulkActions>

/** Chooses products and moves or deletes them together; one alone works the same way. */
export function useBulkActions(
  { sheet, message, write, reloadProducts }: CatalogVisit,
  products: Readonly<Ref<readonly Product[]>>,
  {
    categories,
    hasFailed: categoriesFailed,
    loadCategories,
  }: Pick<Categories, 'categories' | 'hasFailed' | 'loadCategories'>,
) {
  const { t } = useI18n()
  const isManaging = ref(false)
  const selected = ref<readonly number[]>([])
  /** What the next action is for. */
  const actionIds = ref<readonly number[]>([])
  /** Of the only product, where it was not chosen in a list. */
  const actionName = ref('')
  const targetCategory = ref(0)
  const error = ref('')

  const isAllSelected = () => products.value.length > 0 && selected.value.length === products.value.length

  function toggle(id: number): void {
    const others = selected.value.filter((chosen) => chosen !== id)
    selected.value = others.length === selected.value.length ? [...others, id] : others
  }

  function toggleAll(): void {
    selected.value = isAllSelected() ? [] : products.value.map(({ id }) => id)
  }

  function toggleManage(): void {
    isManaging.value = !isManaging.value
    selected.value = []
  }

  function reset(): void {
    isManaging.value = false
    selected.value = []
  }

  /** For one product, or for all that are chosen. */
  function prepareAction(product?: Product): boolean {
    actionIds.value = product ? [product.id] : [...selected.value]
    actionName.value = product?.name ?? ''
    targetCategory.value = product?.categoryId ?? 0
    error.value = ''
    return actionIds.value.length > 0
  }

  function openActions(product?: Product): void {
    if (prepareAction(product)) sheet.value = product ? 'actions' : 'move'
  }

  const isTargetKnown = () =>
    targetCategory.value === 0 || categories.value.some(({ id }) => id === targetCategory.value)

  function runAction(action: 'move' | 'delete'): Promise<void> {
    return write(async (isHere) => {
      if (action === 'move' && (categoriesFailed.value || !isTargetKnown())) return
      const loaded = new Set(products.value.map(({ id }) => id))
      const ids = actionIds.value.filter((id) => loaded.has(id))
      error.value = ''
      message.value = null

      const failures = await (action === 'delete'
        ? deleteProducts(ids, isHere)
        : moveProducts(ids, targetCategory.value, isHere))
      if (!isHere()) return
      // Those that somebody else has deleted leave the list.
      const areGone = failures.size > 0 && [...failures.values()].every(isProductNotFound)
      if (failures.size === ids.length && !areGone) {
        const [failure] = failures.values()
        const reason = await (action === 'move' ? whyNotMoved(failure) : whyNot(failure))
        if (isHere()) error.value = reason
        return
      }
      sheet.value = ''
      if (failures.size > 0) {
        message.value = { tone: 'warning', text: whyNotAll(ids.length, [...failures.values()]) }
      }
      await reloadProducts()
      if (isHere()) selected.value = products.value.map(({ id }) => id).filter((id) => failures.has(id))
    })
  }

  function whyNotAll(count: number, failures: readonly unknown[]): string {
    if (count === 1) return t('prod.missingTitle')
    const counts = { done: count - failures.length, failed: failures.length }
    return t(failures.every(isRefused) ? 'prod.partial' : 'prod.partialUnclear', counts)
  }

  const whyNot = (failure: unknown) => changeErrorText(failure, t('prod.actionFailed'))

  /** A colleague may have deleted the category meanwhile; then the others are offered again. */
  async function whyNotMoved(failure: unknown): Promise<string> {
    if (gotAnswer(failure)) await loadCategories()
    return isTargetKnown() ? whyNot(failure) : t('prod.moveCategoryGone')
  }

  return {
    isManaging,
    selected,
    actionIds,
    actionName,
    targetCategory,
    error,
    isAllSelected,
    toggle,
    toggleAll,
    toggleManage,
    reset,
    prepareAction,
    openActions,
    runAction,
  }
}
