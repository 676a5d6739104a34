import type { Ref } from 'vue'
import type { ProductFormState } from './form/useProductForm'
import type { ProductSending } from './useSending'

/** What the parts of the editor share while one merchant edits one product. It ends with either. */
export interface EditorVisit {
  record: ProductFormState
  sending: ProductSending
  /** What the page says went wrong. */
  error: Ref<string>
  /** To be asked after a wait, before anything that reaches beyond the editor. */
  isHere: () => boolean
  markMissing: () => void
}

/** To be done with the product, on the way out, or so that the AI can make its photo. */
export type SaveIntent = 'save' | 'leave' | 'generate'
