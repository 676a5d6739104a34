import type { Product } from '@/products/productRecord'
import type { ProductScope } from './usePickerProducts'

export interface PickerOptions {
  /** The draft's own store comes first. */
  storeId?: number
  selected: readonly Product[]
  max?: number
  currency?: string
  /** In the chat the choice is part of a message, and is not gone through again. */
  mode?: 'template' | 'creator'
  /** Stands in a sheet of the host's, which stays open. */
  embedded?: boolean
  initialStoreId?: ProductScope
  back?: boolean
  /** What the chat does with the choice. */
  purpose?: 'items' | 'message'
}
