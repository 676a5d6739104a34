import { backdropPayload } from '../draft/backdrop'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemPriceAmount } from '../draft/itemPrices'

/** Fields that the service takes in more than one place. One without a value is left out. */

export function shownPrice(item: CreationItem) {
  const priceAmount = itemPriceAmount(item)
  return { priceMode: item.price.mode, ...(priceAmount !== null && { priceAmount }) }
}

export function itemPriceFields(item: CreationItem) {
  return { ...(item.productId && { productId: item.productId }), ...shownPrice(item) }
}

export function marketFields({ market, safeInset }: Pick<CreationDraft, 'market' | 'safeInset'>) {
  return { ...(market && { market }), ...(safeInset !== undefined && { safeInset }) }
}

export function marketFieldsWithBackdrop(draft: Pick<CreationDraft, 'market' | 'safeInset' | 'backdrop'>) {
  return { ...marketFields(draft), ...(draft.backdrop && { backdrop: backdropPayload(draft.backdrop) }) }
}

export function templateFields({ template }: Pick<CreationDraft, 'template'>) {
  return {
    ...(template && { templateKey: template.key }),
    ...(template?.revision && { templateRevision: template.revision }),
  }
}
