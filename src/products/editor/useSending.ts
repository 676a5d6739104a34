import { computed, ref } from 'vue'
import { isNonRetryableError, isUnread } from '@/core/http/errors'
import { newRequestId } from '@/core/requestId'
import { conflictProductOf, createProduct, updateProduct } from '../api'
import type { Product, ProductPayload } from '../productRecord'
import { isStoredAsSent } from './editorRules'
import type { ProductFormState } from './form/useProductForm'

export type ProductSending = ReturnType<typeof useSending>

/** What fails is told on the page. */
const silent = { silent: true }

/**
 * Sends the product to the service. An answer may be lost after the work was done: the next attempt then neither
 * makes a second product nor takes the merchant's own save for somebody else's.
 */
export function useSending({ form, savedId, version, remember }: ProductFormState) {
  /** Of a new product: the same until the service has answered. */
  const requestId = ref('')
  /** The service may hold the new product already. */
  const mayStand = computed(() => requestId.value !== '')
  /** Saves of which nobody knows whether the service heard them. */
  let unanswered: ProductPayload[] = []

  async function create(body: ProductPayload): Promise<Product> {
    const isRepeated = mayStand.value
    requestId.value ||= newRequestId()
    try {
      const { data } = await createProduct({ ...body, requestId: requestId.value }, silent)
      requestId.value = ''
      return data
    } catch (failure) {
      // A refusal means that there is no such product, unless the service turned away a repeated attempt unread.
      const isRefused = isNonRetryableError(failure) && !(isRepeated && isUnread(failure))
      if (isRefused) requestId.value = ''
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
      if (latest && isStoredAsSent(changes, latest)) return latest
      throw failure
    }
  }

  async function updateAll(body: ProductPayload, expectedUpdatedAt?: string): Promise<Product> {
    try {
      return await update(body, expectedUpdatedAt)
    } catch (failure) {
      const latest = conflictWith(failure)
      const ownSave = latest && unanswered.find((earlier) => isStoredAsSent(earlier, latest))
      if (latest && ownSave) {
        unanswered = unanswered.filter((earlier) => earlier !== ownSave)
        return updateAll(body, latest.updatedAt)
      }
      if (!isNonRetryableError(failure)) unanswered.push(body)
      throw failure
    }
  }

  /** Gives what the service holds afterwards, which is noted whatever else is wrong with it. */
  async function send(body: ProductPayload): Promise<Product> {
    const mayBeKnown = !savedId.value && mayStand.value
    const stored = await (savedId.value ? updateAll(body) : create(body))
    if (!stored.id || stored.storeId !== body.storeId) throw new Error('another product')
    unanswered = []
    remember(stored)
    // It heard the first attempt, and nothing of what was typed since.
    return mayBeKnown && !isStoredAsSent(body, stored) ? send(body) : stored
  }

  /** The newer version of this product that stands in the way of a save. */
  function conflictWith(failure: unknown): Product | null {
    const latest = conflictProductOf(failure)
    return latest?.id === savedId.value && latest.storeId === form.value.storeId ? latest : null
  }

  return { mayStand, send, update, conflictWith }
}
