import { isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { readProduct, type Product, type ProductPayload } from '../productRecord'
import { emptyProductForm, type ProductForm } from './form/productForm'

/** What was changed of a product and is still to be saved. */
export interface ProductChanges {
  form: ProductForm
  /** What it was changed from. By its version, a save finds out what somebody else has saved since. */
  base: Product
  /** Saves that may have arrived since. */
  unanswered: readonly ProductPayload[]
  keptAt: number
}

function readChanges(value: unknown): ProductChanges | null {
  if (!isRecord(value) || !isRecord(value.form)) return null
  const base = readProduct(value.base)
  // Without its version, a colleague's save would go unseen.
  if (!base?.updatedAt) return null
  return {
    form: { ...emptyProductForm(), ...value.form },
    base,
    unanswered: Array.isArray(value.unanswered) ? value.unanswered : [],
    keptAt: Number(value.keptAt) || 0,
  }
}

export function changesOf(userId: number | undefined, productId: number) {
  const key = `${userKey('product-changes', userId)}:${productId}`
  return storedRecord({ key, read: readChanges, storage: 'work', version: 1 })
}
