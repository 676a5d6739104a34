import { getCurrency } from '@/core/format/money'
import type { CreationDraft } from '../draft/creationDraft'
import { itemPriceAmount } from '../draft/itemPrices'
import { hasOfferRule, hasPriceRule, mentionsPrice } from './priceWords'

export function hasTypedPrice({ items, theme, facts, requirements, dialogue }: CreationDraft): boolean {
  const { priceText = '' } = dialogue ?? {}
  return (
    items.some(({ price }) => price.amount !== null) ||
    [theme, facts, requirements, priceText].some(mentionsPrice) ||
    (hasPriceRule(priceText) && !hasOfferRule(priceText))
  )
}

/**
 * Where a draft has the currency of the merchant's setting, as it was then, it goes along with the setting. Prices in the
 * merchant's own words were meant as they were typed.
 */
export function followCurrency(draft: CreationDraft, setting: string): void {
  if (draft.currency === setting && !hasTypedPrice(draft)) draft.currency = getCurrency()
}

/** The ad shows prices, and not in the merchant's currency. */
export function isInOtherCurrency(draft: CreationDraft): boolean {
  if (draft.currency === getCurrency()) return false
  return draft.items.some((item) => itemPriceAmount(item) !== null) || hasTypedPrice(draft)
}
