import { computed } from 'vue'
import { sendOrFind } from '@/core/async/applyChange'
import { isRefused, serviceErrorText } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { conflictProductOf, getProduct, updateProduct } from '../api'
import type { Product, ProductPayload } from '../productRecord'
import { isStoredAsSent } from './editorRules'
import type { ProductFormState } from './form/useProductForm'
import type { NewProduct } from './newProduct'

export type ProductSending = ReturnType<typeof useSending>

/** What fails is told on the page. */
const silent = { silent: true }

/**
 * Sends the product to the service. An answer may be lost after the work was done: the next attempt then neither
 * makes a second product nor takes the merchant's own save for somebody else's.
 */
export function useSending(record: ProductFormState, draft: NewProduct) {
  const { form, savedId, version, unanswered, remember } = record
  /** The service may hold the new product already. */
  const mayStand = computed(() => !savedId.value && draft.open.value !== null)

  async function create(product: ProductPayload): Promise<Product> {
    const outcome = await draft.create(product)
    if (outcome.kind !== 'done') throw outcome.error
    draft.end()
    remember(outcome.answer)
    // The service heard an earlier attempt, and nothing of what was typed since.
    const isUpToDate = outcome.sent.product === product || isStoredAsSent(product, outcome.answer)
    return isUpToDate ? outcome.answer : updateAll(product)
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
      if (latest && isStoredAsSent(changes, latest)) return latest
      throw failure
    }
  }

  async function findSaved(body: ProductPayload): Promise<Product | null> {
    const { data } = await getProduct(savedId.value, silent)
    return isStoredAsSent(body, data) ? data : null
  }

  async function updateAll(body: ProductPayload, expectedUpdatedAt?: string): Promise<Product> {
    try {
      return await sendOrFind(
        () => update(body, expectedUpdatedAt),
        () => findSaved(body),
      )
    } catch (failure) {
      const latest = conflictWith(failure)
      const ownSave = latest && unanswered.value.find((earlier) => isStoredAsSent(earlier, latest))
      if (latest && ownSave) {
        unanswered.value = unanswered.value.filter((earlier) => earlier !== ownSave)
        return updateAll(body, latest.updatedAt)
      }
      if (!isRefused(failure)) unanswered.value = [...unanswered.value, body]
      throw failure
    }
  }

  /** Gives what the service holds afterwards, which is noted whatever else is wrong with it. */
  async function send(body: ProductPayload): Promise<Product> {
    const stored = await (savedId.value ? updateAll(body) : create(body))
    if (stored.storeId !== body.storeId) throw new Error('another product')
    unanswered.value = []
    remember(stored)
    return stored
  }

  /** The newer version of this product that stands in the way of a save. */
  function conflictWith(failure: unknown): Product | null {
    const latest = conflictProductOf(failure)
    return latest?.id === savedId.value && latest.storeId === form.value.storeId ? latest : null
  }

  /** What to tell of a failed save. */
  function problemOf(failure: unknown): string {
    if (!isRefused(failure) || mayStand.value) return t('prod.saveUnconfirmed')
    return serviceErrorText(failure) || t('prod.saveFailed')
  }

  return { mayStand, send, update, conflictWith, problemOf }
}
