import type { LocationQuery } from 'vue-router'
import { cutText } from '@/core/text/lengths'
import type { TemplateCatalogItem } from './item'
import { SCENE_KEY_PATTERN, TEMPLATE_KINDS, type TemplateKind } from './keys'
import { ORIENTATIONS, type TemplateOrientation } from './keys'
import { itemOrientations } from './ratios'

export const KEYWORD_LENGTH = 100

export interface TemplateFilters {
  /** A scene key. */
  scene: string
  media: 'all' | 'image' | 'video'
  kind: 'all' | TemplateKind
  orientation: 'all' | TemplateOrientation
  /** How many products a layout shows; other kinds have no such number. */
  products: 'all' | number
  favorites: boolean
  /** As typed. */
  keyword: string
}

export function defaultTemplateFilters(): TemplateFilters {
  return {
    scene: 'all',
    media: 'all',
    kind: 'all',
    orientation: 'all',
    products: 'all',
    favorites: false,
    keyword: '',
  }
}

/** Filters as an address writes them; what it says twice or wrongly counts as not said. */
export function parseTemplateFilters(query: LocationQuery): TemplateFilters {
  const text = (name: string) => {
    const value = query[name]
    return typeof value === 'string' ? value : ''
  }
  const choice = <T extends string>(name: string, choices: readonly T[]): T | 'all' =>
    choices.find((known) => known === text(name)) ?? 'all'
  const kind = choice('kind', TEMPLATE_KINDS)
  return {
    scene: SCENE_KEY_PATTERN.test(text('scene')) ? text('scene') : 'all',
    media: choice('media', ['image', 'video']),
    kind,
    orientation: choice('orientation', ORIENTATIONS),
    products: kind === 'layout' && /^[1-9]$/.test(text('products')) ? Number(text('products')) : 'all',
    favorites: text('favorites') === '1',
    keyword: cutText(text('keyword'), KEYWORD_LENGTH),
  }
}

/** What the search compares: full-width letters, capitals and outer blanks make no difference. */
export function normalizeSearchText(text: string): string {
  return text.normalize('NFKC').trim().toLocaleLowerCase()
}

/** The templates that pass every filter, in their order. Each word of the keyword must stand somewhere. */
export function filterTemplateItems(
  items: readonly TemplateCatalogItem[],
  { scene, media, kind, orientation, products, favorites, keyword }: TemplateFilters,
  favoriteKeys?: ReadonlySet<string>,
): TemplateCatalogItem[] {
  const words = normalizeSearchText(keyword).split(/\s+/).filter(Boolean)
  return items.filter(
    (item) =>
      (!favorites || favoriteKeys?.has(item.key)) &&
      (scene === 'all' || item.scenes.includes(scene)) &&
      (media === 'all' || item.media === media) &&
      (kind === 'all' || item.kind === kind) &&
      (orientation === 'all' || itemOrientations(item).includes(orientation)) &&
      (products === 'all' || (item.kind === 'layout' && item.layout.productCount === products)) &&
      holds(item, words),
  )
}

/** Kept from letter to letter of a search. */
const searchTexts = new WeakMap<TemplateCatalogItem, string>()

function searchText(item: TemplateCatalogItem): string {
  const known = searchTexts.get(item)
  if (known !== undefined) return known
  const { name, description, aliases = [], scenes } = item
  const text = normalizeSearchText([name, description, ...aliases, ...scenes].join(' '))
  searchTexts.set(item, text)
  return text
}

function holds(item: TemplateCatalogItem, words: readonly string[]): boolean {
  return words.every((word) => searchText(item).includes(word))
}
