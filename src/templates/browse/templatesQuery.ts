import type { LocationQuery, LocationQueryRaw } from 'vue-router'
import { contextQuery } from '@/core/navigation/contextQuery'
import type { TemplateFilters } from '../catalog/filters'

const FILTER_KEYS = ['scene', 'media', 'kind', 'orientation', 'products', 'favorites', 'keyword']

/** Whether an address says anything about filters. One that doesn't leaves them as they are. */
export function namesFilters(query: LocationQuery): boolean {
  return FILTER_KEYS.some((key) => key in query)
}

/** The address of what the tab shows: store and display stay, what is not chosen is left out. */
export function templatesQuery(query: LocationQuery, filters: TemplateFilters): LocationQueryRaw {
  const { scene, media, kind, orientation, products, favorites, keyword } = filters
  const chosen = { scene, media, kind, orientation, products: String(products) }
  return {
    ...contextQuery(query),
    ...Object.fromEntries(Object.entries(chosen).filter(([, value]) => value !== 'all')),
    ...(favorites ? { favorites: '1' } : {}),
    ...(keyword.trim() ? { keyword: keyword.trim() } : {}),
  }
}
