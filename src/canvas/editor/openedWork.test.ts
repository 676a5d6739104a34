/*
 * Turns one shared template row into a work and looks at the outcome: the fields that are filled,
 * the language whose name wins, and the store's name in the layers. Each case spreads `template`
 * and changes just what it is about, so the shared row has to stay untouched.
 */
import { expect, it } from 'vitest'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import type { Store } from '@/core/api/stores'
import type { CanvasTemplate } from '@/templates/catalog/rows'
import { workOfTemplate } from './openedWork'

const blank = createBlankCanvasDoc('horizontal')
const doc = { ...blank, layers: [createTextLayer(blank, 'headline')] }
const template: CanvasTemplate = {
  id: 7,
  code: 'price-board',
  orientation: 'horizontal',
  coverUrl: '',
  revision: '3',
  docJson: JSON.stringify(doc),
}

it('begins a work from a template', () => {
  expect(workOfTemplate(template, 'ar', null)).toMatchObject({
    doc,
    sourceKind: 'canvas_template',
    templateKey: 'canvas--7',
    templateRevision: 3,
    parentAdId: 0,
    workName: 'price-board',
  })
  // A document that holds nothing but a version cannot be opened, and no blank work takes its
  // place.
  expect(workOfTemplate({ ...template, docJson: '{"version":2}' }, 'ar', null)).toBeNull()
})

// A name of mere spaces counts as missing: 'ar' passes over ' ' and takes 'Board', since English
// comes before Chinese there.
it.each([
  ['ar', { nameAr: ' ', nameEnUS: 'Board', nameZhHK: '價目' }, 'Board'],
  ['zh-CN', { nameEnUS: 'Board', nameZhHK: '價目' }, '價目'],
  ['en-US', { nameZhCN: '价目', nameZhHK: '' }, '价目'],
] as const)('is called in %s as its template, or as the next language has it', (locale, names, name) => {
  expect(workOfTemplate({ ...template, ...names }, locale, null)?.workName).toBe(name)
})

it('has the store’s name in it from the start', () => {
  const role = 'storeName'
  const named = { ...doc, layers: doc.layers.map((layer) => ({ ...layer, role })) }
  const work = workOfTemplate({ ...template, docJson: named }, 'ar', { name: 'Nathan Road' } as Store)
  expect(work?.doc.layers[0]).toMatchObject({ text: 'Nathan Road' })
})
