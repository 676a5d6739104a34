/*
 * Turns the service's rows into the catalogue items that the screens share, with one converter for
 * each kind of source. Each converter returns an empty array from `flatMap` for a row it cannot
 * show, so a bad row disappears without stopping the others. Names come from the row, from the
 * messages or from a fallback, and ratios are settled here so that an item never has an empty list
 * of them.
 */
import type { LocaleCode } from '@/core/messages/catalog'
import { isId } from '@/core/records'
import type { CanvasItem, LayoutItem, PerOrientation, StyleItem, VideoItem } from './item'
import { templateItemKey } from './keys'
import { ORIENTATIONS } from './keys'
import { DEFAULT_RATIOS, offeredOrientations, templateRatioOrientation } from './ratios'
import {
  everyName,
  localText,
  textIn,
  type CanvasTemplate,
  type LayoutTemplate,
  type VideoScriptTemplate,
} from './rows'
import type { StyleEntry } from './styles'

/**
 * A square ratio is not among these, so a layout offering only 1:1 is dropped.
 */
const LAYOUT_RATIOS = ['9:16', '3:4', '16:9', '4:3']
/** Layouts that were drawn up by the number of their products; their names follow the app's language. */
const GENERATED_LAYOUT = /^tpl-\d+prod-(vertical|horizontal)(-[a-z])?$/

/**
 * A list that is left out gives both default ratios, while an empty one gives none, and the
 * callers then skip the entry.
 */
const defaultRatios = (orientations: readonly string[] | null | undefined) =>
  offeredOrientations(orientations).map((orientation) => DEFAULT_RATIOS[orientation])

/**
 * The computed key comes last and replaces the empty default: `only('horizontal', '/b.png')` gives
 * an empty vertical address and `/b.png` for horizontal.
 */
const only = (orientation: keyof PerOrientation<string>, address: string | undefined) => ({
  vertical: '',
  horizontal: '',
  [orientation]: address ?? '',
})

export function styleCatalogItems(
  kind: StyleItem['kind'],
  styles: readonly StyleEntry[],
  message: (key: string) => string,
  aliases?: (style: StyleEntry) => string[],
): StyleItem[] {
  return styles.flatMap((style) => {
    const ratios = defaultRatios(style.orientations)
    if (!ratios.length) return []
    // An empty label falls through to the message and then to the id. The description uses `??`
    // instead, so an empty text counts as given and `descKey` is not consulted.
    return {
      key: templateItemKey(kind, style.id),
      kind,
      media: 'image',
      styleKey: style.id,
      name: style.label || (style.labelKey ? message(style.labelKey) : style.id),
      description: style.description ?? (style.descKey ? message(style.descKey) : ''),
      aliases: aliases?.(style),
      ratios,
      covers: style.demos,
      scenes: style.scenes ?? [],
      capabilities: style.capabilities,
      officialCharacterId: style.officialCharacterId,
      officialCharacterAvailable: style.officialCharacterAvailable,
    }
  })
}

export function videoCatalogItems(
  rows: readonly VideoScriptTemplate[],
  locale: LocaleCode = 'zh-HK',
): VideoItem[] {
  return rows.flatMap((row) => {
    const ratios = defaultRatios(row.orientations)
    // Only an explicit `false` hides a video; a row without `isShown` is listed.
    if (!isId(row.id) || row.isShown === false || !ratios.length) return []
    // A positive common length goes for both orientations. With 0 or nothing it becomes undefined,
    // and the `??` below falls back to each orientation's own length: 0 with 8 and 12 gives 8 and
    // 12.
    const seconds = Number(row.durationSeconds) > 0 ? row.durationSeconds : undefined
    // The aliases keep the plain name and the names in other languages, so a search finds the
    // video by a name that is not displayed.
    return {
      key: templateItemKey('video', row.id),
      kind: 'video',
      media: 'video',
      videoId: row.id,
      name: localText(row, 'name', locale) || (row.name ?? ''),
      description: localText(row, 'description', locale),
      aliases: [...(row.name ? [row.name] : []), ...everyName(row)],
      ratios,
      covers: { vertical: row.coverVertical ?? '', horizontal: row.coverHorizontal ?? '' },
      videos: { vertical: row.previewVideoVertical ?? '', horizontal: row.previewVideoHorizontal ?? '' },
      durations: {
        vertical: seconds ?? row.durationVertical,
        horizontal: seconds ?? row.durationHorizontal,
      },
      scenes: row.scenes ?? [],
      capabilities: row.capabilities,
      officialCharacterId: row.officialCharacterId,
      officialCharacterAvailable: row.officialCharacterAvailable,
    }
  })
}

export function layoutCatalogItems(
  rows: readonly LayoutTemplate[],
  nameOf: (productCount: number) => string,
  aliasesOf?: (productCount: number) => string[],
): LayoutItem[] {
  // Sorted on a copy, because `sort` would reorder the caller's array. Equal product counts are
  // settled by the position of the orientation in `ORIENTATIONS`.
  const ordered = [...rows].sort(
    (a, b) =>
      a.productCount - b.productCount ||
      ORIENTATIONS.indexOf(a.orientation) - ORIENTATIONS.indexOf(b.orientation),
  )
  return ordered.flatMap((row) => {
    const { id, type, status, productCount, orientation } = row
    // A vertical row with 9:16, 3:4, 16:9 and 1:1 keeps 9:16 and 3:4. The row's order stays, so
    // its first suitable ratio remains the preferred one.
    const ratios = (row.aspectRatios ?? []).filter(
      (ratio) => LAYOUT_RATIOS.includes(ratio) && templateRatioOrientation(ratio) === orientation,
    )
    // The optional chaining lets a row without a schema be skipped instead of throwing and losing
    // the whole list.
    const isUsable = type === 'image' && status === 'active' && id > 0 && Array.isArray(row.schema?.slots)
    // One to nine is also the range that `parseTemplateFilters` accepts for `products`; a tenth
    // would need a change in both places.
    const isCounted = Number.isInteger(productCount) && productCount >= 1 && productCount <= 9
    if (!isUsable || !isCounted || !ratios.length) return []
    // The code decides, not the name: `tpl-1prod-vertical-b` is named by its count,
    // `tpl-3prod-square` keeps its own name.
    const isGenerated = GENERATED_LAYOUT.test(row.code)
    return {
      key: templateItemKey('layout', id),
      kind: 'layout',
      media: 'image',
      name: isGenerated ? nameOf(productCount) : row.name,
      description: '',
      aliases: isGenerated ? aliasesOf?.(productCount) : undefined,
      ratios,
      covers: only(orientation, row.previewUrl),
      layout: row,
      scenes: [],
      capabilities: row.capabilities,
    }
  })
}

/** Somebody who edits by hand is better served by a name in another language than by none. */
function canvasText(row: CanvasTemplate, field: 'name' | 'description', locale: LocaleCode): string {
  const others: readonly LocaleCode[] =
    locale === 'ar' ? ['en-US', 'zh-HK', 'zh-CN'] : ['zh-HK', 'zh-CN', 'en-US']
  // The first text that is not empty wins, starting with the app's language. For zh-HK that
  // language stands in the list twice, which changes nothing.
  return [locale, ...others].map((code) => textIn(row, field, code)).find(Boolean) ?? ''
}

export function canvasCatalogItems(
  rows: readonly CanvasTemplate[],
  locale: LocaleCode = 'zh-HK',
): CanvasItem[] {
  return rows.flatMap((row) => {
    // The orientation is checked before it serves as a key into `DEFAULT_RATIOS` below; an unknown
    // one would put undefined among the ratios.
    if (!isId(row.id) || !row.coverUrl || !ORIENTATIONS.includes(row.orientation)) return []
    // A revision of 0 or an empty text is left out altogether, so the item then has no such field.
    // The code stands in for a missing name, but a missing description stays empty.
    return {
      key: templateItemKey('canvas', row.id),
      kind: 'canvas',
      media: 'image',
      canvasId: row.id,
      ...(row.revision ? { revision: row.revision } : {}),
      productSlotCount: row.productSlotCount ?? 0,
      name: canvasText(row, 'name', locale) || row.code,
      description: canvasText(row, 'description', locale),
      aliases: [row.code, ...everyName(row)].filter(Boolean),
      ratios: [DEFAULT_RATIOS[row.orientation]],
      covers: only(row.orientation, row.coverUrl),
      scenes: row.scenes ?? [],
    }
  })
}
