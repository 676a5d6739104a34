import { expect, it } from 'vitest'
import { createCreationDraft, type CreationDraft } from './creationDraft'
import { createCreationItem } from './creationItem'
import { expectedImageCount, itemPages } from './outputs'

const draftOf = (count: number, fields: Partial<CreationDraft>): CreationDraft => ({
  ...createCreationDraft(),
  items: Array.from({ length: count }, () => createCreationItem()),
  ...fields,
})

it.each([
  [13, {}, [6, 6, 1]],
  [0, {}, [0]],
  [13, { itemsPerPage: 0 }, []],
  [13, { itemsPerPage: 11 }, []],
  [13, { method: 'template' }, [13]],
  [13, { scene: 'menu' }, [13]],
] as const)('puts %i items of a draft with %j on pages of %j', (count, fields, pages) => {
  expect(itemPages(draftOf(count, fields)).map(({ length }) => length)).toEqual(pages)
})

it.each([
  [13, { outputCount: 4 }, 3],
  [5, { outputCount: 4 }, 4],
  [5, { outputCount: 7 }, 1],
  [40, { scene: 'menu' }, 1],
  [5, { outputCount: 4, method: 'template' }, 1],
  [13, { outputType: 'video' }, 0],
] as const)('%i items with %j make %i pictures', (count, fields, pictures) => {
  expect(expectedImageCount(draftOf(count, fields))).toBe(pictures)
})
