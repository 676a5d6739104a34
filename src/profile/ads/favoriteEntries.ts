import type { TemplateCatalogItem } from '@/templates/catalog/item'
import { TEMPLATE_KINDS } from '@/templates/catalog/keys'
import type { TemplateCatalog } from '@/templates/catalog/useTemplateCatalog'

/** "invalid": the template no longer exists. */
export type FavoriteEntry =
  | { key: string; state: 'ready'; item: TemplateCatalogItem }
  | { key: string; state: 'invalid' | 'loading' | 'error'; item?: undefined }

/** The merchant's favourites in their order, each with its template as far as that has been read. */
export function favoriteEntries(
  keys: readonly string[],
  items: readonly TemplateCatalogItem[],
  states: TemplateCatalog['states'],
): FavoriteEntry[] {
  const byKey = new Map(items.map((item) => [item.key, item]))
  return keys.map((key) => {
    const item = byKey.get(key)
    if (item) return { key, state: 'ready', item }
    const kind = TEMPLATE_KINDS.find((known) => key.startsWith(`${known}--`))
    const state = kind ? states[kind] : 'ready'
    return { key, state: state === 'ready' ? 'invalid' : state }
  })
}
