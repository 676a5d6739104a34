import { expect, it } from 'vitest'
import { defaultTemplateFilters } from '../catalog/filters'
import type { TemplateCatalogItem } from '../catalog/item'
import { emptyReason } from './emptyReason'

const items = [{ scenes: ['new'] }] as unknown as TemplateCatalogItem[]
const ready = { status: 'ready', keys: [] as string[] }

it.each<[string, { filters?: object; items?: []; hasFailed?: boolean; favorites?: typeof ready }]>([
  ['failed', { hasFailed: true }],
  ['favoritesFailed', { filters: { favorites: true }, favorites: { status: 'error', keys: ['video--1'] } }],
  ['noFavoriteMatches', { filters: { favorites: true }, favorites: { ...ready, keys: ['video--1'] } }],
  ['noFavorites', { filters: { favorites: true } }],
  ['emptyScene', { filters: { scene: 'sale' } }],
  ['noMatches', { filters: { scene: 'new', keyword: 'x' } }],
  ['emptyCatalog', { items: [], filters: { scene: 'sale' } }],
])('says %s for %j', (reason, { filters, ...situation }: { filters?: object }) => {
  const whole = { items, hasFailed: false, favorites: ready, ...situation }
  expect(emptyReason({ ...whole, filters: { ...defaultTemplateFilters(), ...filters } })).toBe(reason)
})
