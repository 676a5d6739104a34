/*
 * Checks both ends of filtering: reading filters from an address, where unusable values fall back
 * to the defaults, and picking templates from a small list by one filter at a time.
 */
import { expect, it } from 'vitest'
import { defaultTemplateFilters, filterTemplateItems, parseTemplateFilters } from './filters'
import type { TemplateCatalogItem } from './item'

it.each([
  [
    { kind: 'image', products: '2' },
    { kind: 'image', products: 'all' },
  ],
  [{ kind: 'layout', products: '10' }, { products: 'all' }],
  [
    { kind: 'layout', products: '3', orientation: 'vertical' },
    { products: 3, orientation: 'vertical' },
  ],
  [
    { favorites: 'true', scene: 'Sale', media: ['image', 'video'] },
    { favorites: false, scene: 'all', media: 'all' },
  ],
  [{ keyword: `${'a'.repeat(99)}👩‍🍳` }, { keyword: 'a'.repeat(99) }],
])('reads %j from an address', (query, filters) => {
  // Only the named fields are compared. In the last case the joined emoji would cross the limit of
  // 100, so it is dropped whole and 99 letters remain.
  expect(parseTemplateFilters(query)).toMatchObject(filters)
})

const item = (given: object) =>
  ({
    kind: 'image',
    media: 'image',
    name: '',
    description: '',
    ratios: ['9:16'],
    scenes: [],
    ...given,
  }) as never
/**
 * Each entry differs in what one filter looks at, so a result can be written as a string of keys
 * in list order.
 */
const items: TemplateCatalogItem[] = [
  item({ key: 'a', name: 'Steam rising', description: 'A hot Bowl', scenes: ['new'], aliases: ['熱氣騰騰'] }),
  item({ key: 'b', kind: 'layout', layout: { productCount: 3 }, ratios: ['16:9'] }),
  item({ key: 'c', kind: 'video', media: 'video' }),
]

it.each([
  [{}, 'abc'],
  [{ keyword: '  NEW  ｂｏｗｌ ' }, 'a'],
  [{ keyword: '熱氣' }, 'a'],
  [{ keyword: 'bowl cup' }, ''],
  [{ products: 3 }, 'b'],
  [{ orientation: 'horizontal' }, 'b'],
  [{ media: 'video' }, 'c'],
  [{ scene: 'new' }, 'a'],
  [{ favorites: true }, 'c'],
] as const)('finds by %j', (filters, found) => {
  // The favorite key x belongs to no template and must not disturb the result.
  const passed = filterTemplateItems(items, { ...defaultTemplateFilters(), ...filters }, new Set(['c', 'x']))
  expect(passed.map(({ key }) => key).join('')).toBe(found)
})
