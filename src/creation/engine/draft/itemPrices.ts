import { formatMoney } from '@/core/format/money'
import { t } from '@/core/messages/catalog'
import { DEFAULT_GENERATION_LANGUAGE, type GenerationLanguage } from '@/generation/generationLanguages'
import type { CreationItem, ItemPrice } from './creationItem'

/** The store's own price, or none where it is only told on request. */
export function storePrice(storeAmount: number | null): ItemPrice {
  return { mode: storeAmount === null ? 'hidden' : 'store', amount: null, storeAmount }
}

/** What an ad shows for its item; null when it shows no price. */
export function itemPriceAmount({ price }: Pick<CreationItem, 'price'>): number | null {
  if (price.mode === 'store') return price.storeAmount
  return price.mode === 'custom' ? price.amount : null
}

/** The merchant has yet to say what the ad shows. */
export function isItemPriceMissing(item: Pick<CreationItem, 'price'>): boolean {
  if (item.price.mode === 'hidden') return false
  const amount = itemPriceAmount(item)
  return amount === null || !Number.isFinite(amount) || amount < 0
}

export function formatPriceAmount(amount: number, currency: string): string {
  return amount === 0 ? t('prod.priceFree') : formatMoney(amount, currency)
}

/** What the store asks for an item, whatever the ad shows. */
export function itemPriceLabel({ price, productId }: CreationItem, currency: string): string {
  if (price.storeAmount !== null) return formatPriceAmount(price.storeAmount, currency)
  return productId ? t('prod.priceOnRequest') : t('creatorFlow.priceNotSet')
}

const DISPLAY_PRICE_SYMBOLS: Readonly<Partial<Record<string, string>>> = {
  HKD: 'HK$',
  CNY: '¥',
  USD: 'US$',
}

// An ad may speak another language than the app, which has only its own texts at hand.
const free = import.meta.glob<string>('@/core/messages/prod/*.json', { import: 'priceFree', eager: true })

/** As the ad prints it. */
export function priceLine(amount: number, currency: string, language: GenerationLanguage): string {
  if (amount !== 0) return `${DISPLAY_PRICE_SYMBOLS[currency] ?? currency}${amount}`
  return Object.entries(free).find(([path]) => path.endsWith(`/${language}.json`))?.[1] ?? ''
}

/** The lines that an ad prints for its item. */
export function itemDisplayLines(
  item: CreationItem,
  currency: string,
  language: GenerationLanguage = DEFAULT_GENERATION_LANGUAGE,
): string[] {
  const amount = itemPriceAmount(item)
  return [
    item.name,
    item.specification,
    item.showDescription ? item.description : '',
    amount === null ? '' : priceLine(amount, currency, language),
  ].filter(Boolean)
}
