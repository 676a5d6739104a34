import type { CreationItem, ItemPrice } from '@/creation/engine/draft/creationItem'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'

/** The list with one entry a place further up or down; as it is where there is no such place. */
export function movedBy<Entry>(list: readonly Entry[], place: number, step: 1 | -1): Entry[] {
  const next = [...list]
  const [entry] = next.splice(place, 1)
  const target = place + step
  if (entry === undefined || target < 0 || target >= list.length) return [...list]
  next.splice(target, 0, entry)
  return next
}

/** What an ad may show for an item. */
export function priceModes(
  { method }: Pick<CreationDraft, 'method'>,
  { productId, price }: Pick<CreationItem, 'productId' | 'price'>,
): { value: ItemPrice['mode']; label: string; disabled?: boolean }[] {
  // A template shows what the store asks, or nothing.
  const isStorePriceOnly = method === 'template' && Boolean(productId)
  return [
    { value: 'unknown', label: 'creator.unknown' },
    { value: 'store', label: 'creator.store', disabled: price.storeAmount === null },
    ...(isStorePriceOnly ? [] : [{ value: 'custom' as const, label: 'creator.customPrice' }]),
    { value: 'hidden', label: 'creator.hidden' },
  ]
}
