import { computed } from 'vue'
import { sendOrFind } from '@/core/async/applyChange'
import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode, isNonRetryableError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { isRecord } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import { conflictProductOf, createProduct, getProduct, listStoreProducts, updateProduct } from '../api'
import type { Product, ProductPayload } from '../productRecord'
import { isStoredAsSent } from './editorRules'
import type { ProductFormState } from './form/useProductForm'

export type ProductSending = ReturnType<typeof useSending>

/** What fails is told on the page. */
const silent = { silent: true }

interface NewProduct extends Attempt {
  requestId: string
  product: ProductPayload
}

function readNewProduct(value: unknown): NewProduct | null {
  return isRecord(value) && typeof value.requestId === 'string' && isRecord(value.product)
    ? (value as unknown as NewProduct)
    : null
}

/**
 * Sends the product to the service. An answer may be lost after the work was done: the next attempt then neither
 * makes a second product nor takes the merchant's own save for somebody else's.
 */
export function useSending({ form, savedId, version, remember }: ProductFormState) {
  const user = useUserStore()
  const creation = sendOnce<NewProduct, Product>({
    // Of this window alone: what is typed in another one is another product.
    record: storedRecord({
      key: userKey('new-product', user.userInfo?.id),
      read: readNewProduct,
      storage: 'work',
    }),
    async send({ requestId, product }) {
      const { data } = await createProduct({ ...product, requestId }, silent)
      return data.storeId === product.storeId ? data : null
    },
    async find({ product }) {
      const query = { page: 1, pageSize: 100, keyword: product.name }
      const answer = await listStoreProducts(product.storeId, query, silent).catch((failure) => {
        // Nothing stands in a store that a colleague has deleted.
        if (errorCode(failure) === 404) return null
        throw failure
      })
      return answer?.data.list.find((stored) => isStoredAsSent(product, stored)) ?? null
    },
    refusesAlike: true,
  })
  /** The service may hold the new product already. */
  const mayStand = computed(() => !savedId.value && creation.open.value !== null)
  /** Saves of which nobody knows whether the service heard them. */
  let unanswered: ProductPayload[] = []

  async function create(product: ProductPayload): Promise<Product> {
    const requestId = newRequestId()
    const outcome = await creation.submit({ requestId, product })
    if (outcome.kind !== 'done') throw outcome.error
    remember(outcome.answer)
    // The service heard an earlier attempt, and nothing of what was typed since.
    const isUpToDate = outcome.sent.requestId === requestId || isStoredAsSent(product, outcome.answer)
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
    const stored = await (savedId.value ? updateAll(body) : create(body))
    if (stored.storeId !== body.storeId) throw new Error('another product')
    unanswered = []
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
    const isRefused = isNonRetryableError(failure) && !mayStand.value
    return isRefused ? clientErrorText(failure, t('prod.saveFailed')) : t('prod.saveUnconfirmed')
  }

  return { open: creation.open, settle: creation.settle, mayStand, send, update, conflictWith, problemOf }
}
