import { isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import type { Product, ProductPayload } from '../productRecord'
import type { ProductForm } from './form/productForm'

/** What was changed of a product and is still to be saved. */
export interface ProductChanges {
  form: ProductForm
  /** What it was changed from. By its version, a save finds out what somebody else has saved since. */
  base: Product
  /** Saves that may have arrived since. */
  unanswered: readonly ProductPayload[]
  keptAt: number
}

const readChanges = (value: unknown) =>
  isRecord(value) && isRecord(value.base) && value.base.updatedAt
    ? (value as unknown as ProductChanges)
    : null

export function changesOf(userId: number | undefined, productId: number) {
  const key = `${userKey('product-changes', userId)}:${productId}`
  return storedRecord({ key, read: readChanges, storage: 'work', version: 1 })
}
