import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { productMediaList, type Product, type ProductPayload } from '@/core/api/productRecord'
import { conflictProductOf, createProduct, isProductNotFound, updateProduct } from '@/core/api/products'
import { isNonRetryableError, isUnread } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { clientErrorText } from '../categories'
import { changedProductFields, formToPayload, productPatch } from '../productForm'
import { FIELD_ORDER, isStoredAsSent, type EditorProblems } from './editorRules'
import type { ProductFormState } from './useProductForm'

/** To be done with the product, on the way out, or so that the AI can make its photo. */
export type SaveIntent = 'save' | 'leave' | 'generate'

/** Somebody else has saved the product since it was read. */
interface ProductConflict {
  latest: Product
  intent: SaveIntent
}

interface Editor {
  record: ProductFormState
  /** What the page says went wrong. */
  error: Ref<string>
  /** Notes which product is shown; the result tells whether it still is. */
  whileShown: () => () => boolean
  problemsNow: (mayLackMedia?: boolean) => EditorProblems
  /** Shows what was saved elsewhere. */
  adopt: (product: Product) => void
  markMissing: () => void
}

/** What fails is told on the page. */
const silent = { silent: true }

/** Saves the product, and makes sure that the service holds what was sent. */
export function useSaving({ record, error, whileShown, problemsNow, adopt, markMissing }: Editor) {
  const { form, usePortions, savedId, savedForm, version } = record
  const saving = ref(false)
  const resolving = ref(false)
  const conflict = shallowRef<ProductConflict | null>(null)
  const conflictError = ref('')

  /** Found by the last save. They go as they are mended; new ones wait for the next save. */
  const problems = ref<EditorProblems>({})
  watch([form, usePortions], () => (problems.value = stillWrong()), { deep: true })
  function stillWrong(): EditorProblems {
    const found = FIELD_ORDER.filter((field) => problems.value[field])
    if (found.length === 0) return problems.value
    const now = problemsNow()
    return Object.fromEntries(found.flatMap((field) => (now[field] ? [[field, now[field]]] : [])))
  }

  /** Of a new product: the same until the service has answered, so that no second one is made. */
  const requestId = ref('')
  /** The service may hold the new product already, though its answer was lost. */
  const mayStand = computed(() => requestId.value !== '')
  async function create(body: ProductPayload): Promise<Product> {
    const isRepeated = mayStand.value
    requestId.value ||= newRequestId()
    try {
      const { data } = await createProduct({ ...body, requestId: requestId.value }, silent)
      requestId.value = ''
      return data
    } catch (failure) {
      if (isNonRetryableError(failure) && !(isRepeated && isUnread(failure))) requestId.value = ''
      throw failure
    }
  }

  async function update(
    changes: Partial<ProductPayload>,
    expectedUpdatedAt = version.value,
  ): Promise<Product> {
    const body = { ...changes, ...(expectedUpdatedAt && { expectedUpdatedAt }) }
    try {
      return (await updateProduct(savedId.value, body, silent)).data
    } catch (failure) {
      const latest = conflictWith(failure)
      // The newer version is this one, saved by an attempt whose answer was lost.
      if (latest && isStoredAsSent(changes, latest)) return latest
      throw failure
    }
  }

  async function save(intent: SaveIntent): Promise<boolean> {
    error.value = ''
    problems.value = problemsNow(intent === 'generate')
    if (Object.keys(problems.value).length > 0) return false

    const isCurrent = whileShown()
    const { storeId } = form.value
    const body = formToPayload(form.value, usePortions.value)
    /** Noted whatever else is wrong with it, so that the next save changes this product and makes no other. */
    const remember = (stored: Product) => {
      if (!stored.id || stored.storeId !== storeId) throw new Error('another product')
      record.remember(stored)
    }
    saving.value = true
    try {
      const mayBeKnown = !savedId.value && mayStand.value
      let stored = await (savedId.value ? update(body) : create(body))
      if (!isCurrent()) return false
      remember(stored)
      // It heard the first attempt, and nothing of what was typed since.
      if (mayBeKnown && !isStoredAsSent(body, stored)) {
        stored = await update(body)
        if (!isCurrent()) return false
        remember(stored)
      }
      if (!isStoredAsSent(body, stored)) throw new Error('stored otherwise')
      record.apply(stored)
      return true
    } catch (failure) {
      return isCurrent() && meetFailure(failure, intent)
    } finally {
      if (isCurrent()) saving.value = false
    }
  }

  /** True when there is nothing left to save after all. */
  function meetFailure(failure: unknown, intent: SaveIntent): boolean {
    const latest = conflictWith(failure)
    if (savedId.value && isProductNotFound(failure)) markMissing()
    else if (!latest) error.value = clientErrorText(failure, t('prod.saveFailed'))
    else if (!record.isChanged.value) adopt(latest)
    else conflict.value = { latest, intent }
    return latest !== null && conflict.value === null
  }

  function conflictWith(failure: unknown): Product | null {
    const latest = conflictProductOf(failure)
    return latest?.id === savedId.value && latest.storeId === form.value.storeId ? latest : null
  }

  /** Lays what was changed here over the newer version. Gives what the save was for, or null when it failed. */
  async function keepMine(): Promise<SaveIntent | null> {
    if (!conflict.value || !savedForm.value || resolving.value) return null
    const isCurrent = whileShown()
    const { latest, intent } = conflict.value
    const patch = productPatch(form.value, usePortions.value, savedForm.value)
    resolving.value = true
    conflictError.value = ''
    try {
      const stored = await update(patch, latest.updatedAt)
      if (!isCurrent()) return null
      if (stored.id !== savedId.value || stored.storeId !== form.value.storeId)
        throw new Error('another product')
      if (!isStoredAsSent(patch, stored)) {
        conflict.value = { latest: stored, intent }
        throw new Error('stored otherwise')
      }
      conflict.value = null
      record.apply(stored)
      return intent
    } catch (failure) {
      if (!isCurrent()) return null
      const newer = conflictWith(failure)
      if (newer) conflict.value = { latest: newer, intent }
      if (isProductNotFound(failure)) markMissing()
      else if (newer) conflictError.value = t('prod.conflictAgain')
      else conflictError.value = clientErrorText(failure, t('prod.saveFailed'))
      return null
    } finally {
      if (isCurrent()) resolving.value = false
    }
  }

  function closeConflict(): void {
    conflict.value = null
    conflictError.value = ''
  }

  /** Whether pictures and films were changed here, and elsewhere too. */
  const conflictMedia = computed(() => {
    const base = savedForm.value
    const mine =
      conflict.value !== null &&
      base !== null &&
      changedProductFields(form.value, usePortions.value, base).includes('media')
    const latest = conflict.value && productMediaList(conflict.value.latest)
    return { mine, lost: mine && JSON.stringify(latest) !== JSON.stringify(base.media) }
  })

  /** For another product. */
  function reset(): void {
    closeConflict()
    problems.value = {}
    saving.value = false
    resolving.value = false
    requestId.value = ''
  }

  return {
    saving,
    mayStand,
    resolving,
    conflict,
    conflictError,
    conflictMedia,
    problems,
    save,
    keepMine,
    closeConflict,
    reset,
  }
}
