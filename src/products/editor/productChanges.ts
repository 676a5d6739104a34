import { isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { readProduct, type Product } from '../productRecord'
import { emptyProductForm, type ProductForm } from './form/productForm'

/** What was changed of a product and is still to be saved. */
export interface ProductChanges {
  form: ProductForm
  /** What it was changed from. By its version, a save finds out what somebody else has saved since. */
  base: Product
  keptAt: number
}

function readChanges(value: unknown): ProductChanges | null {
  if (!isRecord(value) || !isRecord(value.form)) return null
  const base = readProduct(value.base)
  if (!base?.updatedAt) return null
  return { form: { ...emptyProductForm(), ...value.form }, base, keptAt: Number(value.keptAt) || 0 }
}

export const changesOf = (userId: number | undefined, productId: number) =>
  storedRecord({
    key: `${userKey('product-changes', userId)}:${productId}`,
    read: readChanges,
    storage: 'work',
  })
