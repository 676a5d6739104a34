import { expect, it } from 'vitest'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { itemsSummary, reviewPages } from './reviewItems'

const dishes = Array.from({ length: 8 }, (_, n) => ({ ...createCreationItem(), name: `Dish ${n + 1}` }))

it.each<[string, Partial<CreationDraft>, string, string[]]>([
  [
    'fill a picture after the other',
    {},
    'Items: 8 · Up to 6 per page · Pages: 2',
    ['Page 1 · 6 items', 'Page 2 · 2 items'],
  ],
  ['stand on one menu', { scene: 'menu' }, '8 products on one complete menu image', ['']],
  ['go into one film', { outputType: 'video' }, '8 items · 1 page', ['']],
])('items %s', (_, draft, summary, titles) => {
  const brief = { ...createCreationDraft(1), items: dishes, ...draft }
  expect(itemsSummary(brief)).toBe(summary)
  expect(reviewPages(brief).map(({ title }) => title)).toEqual(titles)
})
