/*
 * Follows rows of the service through their conversion into catalogue items, kind by kind, and
 * checks the helpers around them: keys, style merging, ratios and poster packing. The rows mix
 * usable and unusable ones, and since `toMatchObject` also compares array lengths, a row that
 * should have been dropped makes a test fail.
 */
import { expect, it } from 'vitest'
import type { TemplateCatalogItem } from './item'
import { canvasCatalogItems, layoutCatalogItems, styleCatalogItems, videoCatalogItems } from './items'
import { isTemplateKey, templateItemKey } from './keys'
import { packPosters, posterOrientation } from './posterPacking'
import { pickItemRatio, ratioPixelLabel } from './ratios'
import type { CanvasTemplate, LayoutTemplate, StyleTemplate, VideoScriptTemplate } from './rows'
import { mergeStyleTemplates, type StyleEntry } from './styles'

it('knows the keys of templates', () => {
  expect([templateItemKey('menu', ''), templateItemKey('video', 12)]).toEqual(['menu--auto', 'video--12'])
  // Each key is compared together with its verdict, so a failure names the key.
  for (const key of ['image--mena_cafe', 'menu--auto', 'video--1', 'canvas--1234567890']) {
    expect([key, isTemplateKey(key)]).toEqual([key, true])
  }
  // Ids may not be zero, start with a zero or have eleven digits; style keys may not be empty,
  // hold capitals or start with an underscore. A number is no key at all.
  for (const key of ['video--0', 'video--01', 'layout--12345678901', 'image--A', 'image--_a', 'image--', 7]) {
    expect([key, isTemplateKey(key)]).toEqual([key, false])
  }
})

const video = (row: Partial<VideoScriptTemplate>) => ({ id: 1, name: 'plain', ...row })

it('lists videos with a name in the language of the app, or else their plain one', () => {
  const rows = [
    video({
      nameEnUS: 'Steam',
      nameAr: ' ',
      durationSeconds: 0,
      durationVertical: 8,
      durationHorizontal: 12,
    }),
    video({ isShown: false }),
    video({ id: 0 }),
    video({ id: 1.5 }),
    video({ orientations: [] }),
  ]
  // The Arabic name is blank, so the English one steps in. The common length of 0 is ignored in
  // favour of 8 and 12 seconds. The other four rows fall away: hidden, id 0, a fractional id, and
  // no orientation.
  expect(videoCatalogItems(rows, 'ar')).toMatchObject([
    { key: 'video--1', name: 'Steam', ratios: ['9:16', '16:9'], durations: { vertical: 8, horizontal: 12 } },
  ])
  // In this locale the English name is not used and the plain one shows.
  expect(videoCatalogItems(rows, 'zh-HK')[0]?.name).toBe('plain')
})

const layout = (row: Partial<LayoutTemplate>): LayoutTemplate => ({
  id: 1,
  type: 'image',
  status: 'active',
  code: 'tpl-1prod-vertical',
  name: 'own name',
  productCount: 1,
  orientation: 'vertical',
  aspectRatios: ['9:16', '3:4', '16:9', '1:1'],
  schema: { slots: [] },
  ...row,
})

it('orders layouts by their products and names the generated ones by them', () => {
  const rows = [
    layout({ id: 3, productCount: 3, code: 'tpl-3prod-square' }),
    layout({ id: 2, orientation: 'horizontal' }),
    layout({ id: 1, code: 'tpl-1prod-vertical-b' }),
    layout({ id: 4, aspectRatios: ['1:1', '16:9'] }),
    layout({ id: 5, productCount: 10 }),
    layout({ id: 6, status: 'draft' }),
  ]
  // Among layouts with one product, vertical comes before horizontal. Layout 3 keeps its own name
  // because its code ends in `square`. Layout 4 has no ratio left that suits its orientation, 5
  // has too many products and 6 is a draft.
  expect(layoutCatalogItems(rows, (n) => `${n} products`)).toMatchObject([
    { key: 'layout--1', name: '1 products', ratios: ['9:16', '3:4'] },
    { key: 'layout--2', name: '1 products', ratios: ['16:9'] },
    { key: 'layout--3', name: 'own name' },
  ])
})

it('names a canvas template in some language, or by its code', () => {
  const rows = [
    { id: 1, code: 'a', orientation: 'vertical', coverUrl: '/a.png', nameZhCN: ' 价目表 ' },
    { id: 2, code: 'b', orientation: 'horizontal', coverUrl: '/b.png' },
    { id: 3, code: 'c', orientation: 'vertical', coverUrl: '' },
  ] satisfies CanvasTemplate[]
  // The only translation is simplified Chinese, and it is used trimmed even for Arabic. The third
  // row has no cover and is left out.
  expect(canvasCatalogItems(rows, 'ar')).toMatchObject([
    { name: '价目表', ratios: ['9:16'], covers: { vertical: '/a.png', horizontal: '' } },
    { name: 'b', ratios: ['16:9'] },
  ])
})

const demos = { vertical: '/v.jpg', horizontal: '/h.jpg' }
const table: readonly StyleEntry[] = [{ id: '', labelKey: 'auto', descKey: 'smart', demos }]
const row = (given: Partial<StyleTemplate>): StyleTemplate => ({ type: 'menu', styleKey: 'auto', ...given })

it('lays the styles of the service over the known ones', () => {
  const own = row({ styleKey: 'noodle_bar', demoVertical: ' /n.jpg ', nameEnUS: 'Noodle bar' })
  const merge = (rows: StyleTemplate[], partial: boolean) =>
    mergeStyleTemplates('menu', table, rows, 'en-US', { partial })
  // The service's `auto` lands on the known entry with the empty id and keeps its label key and
  // pictures. The new style has only a vertical picture, hence one orientation.
  expect(merge([row({}), own], true)).toMatchObject([
    { id: '', labelKey: 'auto', description: '', demos, orientations: ['vertical', 'horizontal'] },
    { id: 'noodle_bar', label: 'Noodle bar', orientations: ['vertical'] },
  ])
  expect(merge([row({}), own], false)).toHaveLength(1)
  // With no usable row the table itself comes back, not a copy; `toBe` compares identity.
  expect(merge([row({ styleKey: 'No!' }), row({ type: 'image' })], true)).toBe(table)

  const named = styleCatalogItems('menu', merge([row({}), own], true), (key) => `t(${key})`)
  // The empty description stays empty although the known style has a `descKey`.
  expect(named).toMatchObject([
    { key: 'menu--auto', styleKey: '', name: 't(auto)', description: '' },
    { key: 'menu--noodle_bar', name: 'Noodle bar', ratios: ['9:16'] },
  ])
})

it('picks a ratio and tells its size', () => {
  const item = { ratios: ['9:16', '3:4'] } as unknown as TemplateCatalogItem
  // No horizontal ratio is offered, so the first one is taken.
  expect([pickItemRatio(item), pickItemRatio(item, 'horizontal')]).toEqual(['9:16', '9:16'])
  // The longer side is 1920: 1920 × 9 / 16 = 1080 and 1920 × 3 / 4 = 1440. A zero or a plain word
  // gives no label.
  expect(['9:16', '4:3', '0:9', 'wide'].map(ratioPixelLabel)).toEqual(['1080 × 1920', '1920 × 1440', '', ''])
})

it.each([
  ['P1 L1 P2 P3', 'P1 P2 L1 P3'],
  ['P1 L1 L2', 'L1 L2 P1'],
  ['P1 L1 P2 P3 L2 P4 L3', 'P1 P2 L1 P3 P4 L2 L3'],
])('packs %s without gaps', (posters, packed) => {
  // P stands for portrait and L for landscape. Portraits are placed in pairs, so landscape posters
  // wait until a second portrait has joined the first; a portrait left without a partner goes
  // last.
  const isLandscape = (poster: string) => poster.startsWith('L')
  const orientation = (poster: string) => (isLandscape(poster) ? 'landscape' : 'portrait')
  expect(packPosters(posters.split(' '), orientation).join(' ')).toBe(packed)
})

it('tells the shape of a poster', () => {
  const wide = ['4:3', ' 1920x1080 ', '16 × 9', 1.5, 'Landscape', { width: 3, height: 2 }]
  const tall = ['1:1', '', 'vertical', 'wide', Infinity, null, { width: 0, height: 2 }]
  // A set with one member proves that the inputs all agree. Squares, unknown words and unusable
  // numbers count as portrait.
  expect(new Set(wide.map(posterOrientation))).toEqual(new Set(['landscape']))
  expect(new Set(tall.map(posterOrientation))).toEqual(new Set(['portrait']))
})
