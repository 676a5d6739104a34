import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { within } from '@/core/async/within'
import { errorCode, isRefused } from '@/core/http/errors'
import { asText, isRecord } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { keptNames } from '@/core/storage/workStorage'
import { trimmed } from '@/core/text/trimmed'
import { createProduct, listStoreProducts } from '../api'
import type { Product, ProductPayload } from '../productRecord'
import { isStoredAsSent } from './editorRules'
import { emptyProductForm, formToPayload, usesPortions, type ProductForm } from './form/productForm'

/** The merchant waits no longer to hear what became of a product. */
const PATIENCE = 8000
/** What fails is told on the page. */
const silent = { silent: true }

/** The service gives no id to a request for a product: it is told from what looked the same before, such as its original. */
interface SentProduct extends Attempt {
  product: ProductPayload
  knownIds?: number[]
}

/** What is typed for a product that the service does not have, as far as the app knows. */
interface ProductDraft {
  form: ProductForm
  keptAt: number
  /** While nobody knows what became of it. */
  sent?: SentProduct
  /** What it was called when the page that sent it was left. */
  name: string
}

function readDraft(value: unknown): ProductDraft | null {
  if (!isRecord(value) || !isRecord(value.form)) return null
  const { sent } = value
  return {
    form: { ...emptyProductForm(), ...value.form },
    keptAt: Number(value.keptAt) || 0,
    name: asText(value.name),
    ...(isRecord(sent) && isRecord(sent.product) && { sent: sent as unknown as SentProduct }),
  }
}

const keysOf = (userId: number | undefined) => `${userKey('new-product', userId)}:`

export type NewProduct = ReturnType<typeof newProduct>

/** One product from the first letter until the service has it, however often the app is closed meanwhile. */
export function newProduct(userId: number | undefined, draftId = newRequestId()) {
  const draft = storedRecord({ key: keysOf(userId) + draftId, read: readDraft, storage: 'work' })
  const kept = draft.read()

  function note(change: Partial<ProductDraft>): boolean {
    return draft.write({ form: emptyProductForm(), name: '', keptAt: Date.now(), ...draft.read(), ...change })
  }

  async function findAlike(product: ProductPayload): Promise<Product[]> {
    const query = { page: 1, pageSize: 100, keyword: product.name }
    const listed = listStoreProducts(product.storeId, query, silent)
    const answer = await within(PATIENCE, listed).catch((failure) => {
      // Nothing stands in a store that a colleague has deleted.
      if (errorCode(failure) === 404) return null
      throw failure
    })
    return answer?.data.list.filter((stored) => isStoredAsSent(product, stored)) ?? []
  }
  const find = async ({ product, knownIds = [] }: SentProduct) =>
    (await findAlike(product)).find(({ id }) => !knownIds.includes(id)) ?? null

  const { open, submit, settle } = sendOnce<SentProduct, Product>({
    record: {
      read: () => draft.read()?.sent ?? null,
      write: (sent) => note({ sent }),
      remove: () => void (draft.read()?.sent && note({ sent: undefined })),
    },
    async send({ product }) {
      const { data } = await createProduct(product, silent)
      return data.storeId === product.storeId ? data : null
    },
    find,
    hasNoId: true,
    refusesAlike: true,
    isRefusal: isRefused,
  })

  /** Whether it arrived just as it stands in the form. What was typed since is still to be saved. */
  async function hasArrived(): Promise<boolean> {
    const sent = open.value
    if (!kept || !sent) return false
    const typed = formToPayload(kept.form, usesPortions(kept.form))
    if (JSON.stringify(typed) !== JSON.stringify(sent.product)) return false
    return find(sent).then(Boolean, () => false)
  }

  /** Something was sent on an earlier visit, and not since. */
  let isFromBefore = open.value !== null

  /** Sends it, or once more what was sent before. */
  async function create(product: ProductPayload) {
    // Called otherwise since, it is another product, and must not take the place of the earlier one.
    if (isFromBefore && trimmed(kept?.name ?? '') !== product.name) settle()
    isFromBefore = false
    note({ name: product.name })
    const known = open.value ? [] : await findAlike(product)
    return submit({ product, knownIds: known.map(({ id }) => id) })
  }

  return {
    kept,
    open,
    hasArrived,
    create,
    keep: (form: ProductForm) =>
      void note({ form, keptAt: Date.now(), ...(!isFromBefore && { name: form.name }) }),
    /** It is saved, or given up. */
    end(): void {
      settle()
      draft.remove()
    },
  }
}

/** Those that the merchant left unfinished, the latest first. */
export function unfinishedProducts(userId: number | undefined): NewProduct[] {
  return keptNames(keysOf(userId))
    .map((draftId) => newProduct(userId, draftId))
    .sort((a, b) => (b.kept?.keptAt ?? 0) - (a.kept?.keptAt ?? 0))
}
