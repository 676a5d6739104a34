import type { Ref } from 'vue'

/** The sheet that stands open. */
export type CatalogSheet = '' | 'categories' | 'category' | 'actions' | 'move'

export interface CatalogMessage {
  tone: 'success' | 'warning'
  text: string
}

/** What the parts of the products page share while the merchant looks at one store. */
export interface CatalogVisit {
  storeId: Readonly<Ref<number>>
  /** The category that narrows the list down; 0 for all products. */
  categoryId: Ref<number>
  sheet: Ref<CatalogSheet>
  /** What became of the last action. */
  message: Ref<CatalogMessage | null>
  /**
   * Changes something, one thing at a time. `isHere` is to be asked after every wait: once the merchant has left, what
   * comes back concerns nobody.
   */
  write: (work: (isHere: () => boolean) => Promise<void>) => Promise<void>
  /** Loads the list anew after a change. */
  reloadProducts: () => Promise<void>
}
