import { expect, it } from 'vitest'
import { backdropFromLibrary, backdropItemText, backdropLabel } from './backdrop'

const item = { id: 1, code: 'sea', imageUrl: '' }

it.each([
  ['ar', { nameEnUS: 'Sea', nameZhHK: '海' }, 'Sea', 'Sea'],
  ['en-US', { nameZhCN: '大海' }, 'sea', '大海'],
  ['zh-CN', { nameZhHK: '海', nameAr: ' ' }, '海', '海'],
  ['zh-HK', {}, 'sea', 'sea'],
] as const)('names a scene in %s that has %j', (locale, names, listed, chosen) => {
  expect(backdropItemText({ ...item, ...names }, locale).name).toBe(listed)
  expect(backdropLabel(backdropFromLibrary({ ...item, ...names }), locale)).toBe(chosen)
})
