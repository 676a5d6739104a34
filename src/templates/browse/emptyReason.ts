import type { TemplateFilters } from '../catalog/filters'
import type { TemplateCatalogItem } from '../catalog/item'

/** Why no poster is shown, each with its own way out. */
export const EMPTY_SCREENS = {
  failed: { kind: 'network', title: 'tpl.loadFailed', hint: 'tpl.loadFailedHint' },
  favoritesFailed: { kind: 'network', title: 'tpl.favoritesLoadFailed', hint: 'tpl.favoritesFailed' },
  noFavoriteMatches: { kind: 'favorite', title: 'tpl.favoritesNoMatch', hint: 'tpl.favoritesNoMatchHint' },
  noFavorites: { kind: 'favorite', title: 'tpl.favoritesEmpty', hint: 'tpl.favoritesEmptyHint' },
  emptyScene: { kind: 'search', title: 'tpl.sceneEmpty', hint: 'tpl.sceneEmptyHint' },
  noMatches: { kind: 'search', title: 'tpl.noMatch', hint: 'tpl.emptyHint' },
  emptyCatalog: { kind: 'search', title: 'tpl.emptyCatalog', hint: 'tpl.emptyCatalogHint' },
} as const

export type EmptyReason = keyof typeof EMPTY_SCREENS

interface Situation {
  items: readonly TemplateCatalogItem[]
  filters: TemplateFilters
  /** Some templates could not be loaded. */
  hasFailed: boolean
  favorites: { status: string; keys: readonly string[] }
}

export function emptyReason({ items, filters, hasFailed, favorites }: Situation): EmptyReason {
  if (hasFailed) return 'failed'
  if (filters.favorites) {
    if (favorites.status === 'error') return 'favoritesFailed'
    return favorites.keys.length ? 'noFavoriteMatches' : 'noFavorites'
  }
  if (!items.length) return 'emptyCatalog'
  const isSceneEmpty = filters.scene !== 'all' && !items.some(({ scenes }) => scenes.includes(filters.scene))
  return isSceneEmpty ? 'emptyScene' : 'noMatches'
}
