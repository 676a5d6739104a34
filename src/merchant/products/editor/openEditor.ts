import type { Ref } from 'vue'
import type { ProductFormState } from './useProductForm'
import type { ProductSending } from './useSending'

/** What the parts of an editor share. It stands for one product and one merchant, and ends with either. */
export interface OpenEditor {
  record: ProductFormState
  sending: ProductSending
  /** What the page says went wrong. */
  error: Ref<string>
  /** Asked after a wait, before anything that reaches beyond the editor. */
  isOpen: () => boolean
  markMissing: () => void
}

/** To be done with the product, on the way out, or so that the AI can make its photo. */
export type SaveIntent = 'save' | 'leave' | 'generate'
