import { ref, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Product } from '@/core/api/productRecord'
import { deleteProduct, isProductNotFound, updateProduct } from '@/core/api/products'
import { inGroups } from '@/core/async/inGroups'
import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode, isClientError } from '@/core/http/errors'
import type { CatalogVisit } from './catalogVisit'
import type { Categories } from './useCategories'

export type BulkActions = ReturnType<typeof useBulkActions>

/** Deleting and moving come to the same when done twice. So when no answer came, it is asked for once more. */
async function ensure(change: () => Promise<unknown>): Promise<void> {
  await change().catch((failure) => {
    if (isClientError(failure)) throw failure
    return change()
  })
}

/** A product that somebody else has deleted is gone, as was wanted. */
const deleteForGood = (id: number) =>
  ensure(() => deleteProduct(id, { silent: true })).catch((failure) => {
    if (!isProductNotFound(failure)) throw failure
  })

const moveTo = (categoryId: number) => (id: number) =>
  ensure(() => updateProduct(id, { categoryId }, { silent: true }))

/** Chooses products and moves or deletes them together; one alone works the same way. */
export function useBulkActions(
  { sheet, message, write, reloadProducts }: CatalogVisit,
  products: Readonly<Ref<readonly Product[]>>,
  {
    categories,
    hasFailed: hasNoCategories,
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
      if (action === 'move' && (hasNoCategories.value || !isTargetKnown())) return
      const loaded = new Set(products.value.map(({ id }) => id))
      const ids = actionIds.value.filter((id) => loaded.has(id))
      const change = action === 'delete' ? deleteForGood : moveTo(targetCategory.value)
      error.value = ''
      message.value = null

      // Without a signal the rest need not wait for nothing, each in its turn.
      let isCutOff = false
      const results = await inGroups(ids, async (id) => {
        if (!isHere() || isCutOff) throw new Error('not sent')
        await change(id).catch((failure) => {
          isCutOff ||= errorCode(failure) === null
          throw failure
        })
      })
      if (!isHere()) return
      const failed = ids.filter((_, index) => results[index]?.status === 'rejected')
      if (failed.length === ids.length) {
        // A colleague may have deleted the category meanwhile; then the others are offered again.
        if (action === 'move' && !isCutOff) await loadCategories()
        if (!isHere()) return
        const [reason] = results.flatMap((result) => (result.status === 'rejected' ? [result.reason] : []))
        const isGone = action === 'move' && !isTargetKnown()
        error.value = isGone ? t('prod.moveCategoryGone') : clientErrorText(reason, t('prod.actionFailed'))
        return
      }
      sheet.value = ''
      if (failed.length > 0) {
        const counts = { done: ids.length - failed.length, failed: failed.length }
        message.value = { tone: 'warning', text: t('prod.partial', counts) }
      }
      selected.value = []
      await reloadProducts()
      if (isHere())
        selected.value = failed.filter((id) => products.value.some((product) => product.id === id))
    })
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
