import type { LocaleCode } from '@/core/messages/catalog'
import { asText, readAsIs } from '@/core/records'
import type { TemplateOrientation } from './keys'

/** What the service lists. A text in four languages stands in four fields, "nameZhHK" and so on. */

const SUFFIXES = {
  'zh-CN': 'ZhCN',
  'zh-HK': 'ZhHK',
  'en-US': 'EnUS',
  ar: 'Ar',
} as const satisfies Record<LocaleCode, string>
type Suffix = (typeof SUFFIXES)[LocaleCode]
type Localized<Field extends string> = Partial<Record<`${Field}${Suffix}`, string | null>>

export interface TemplateCapabilities {
  /** False: best with one featured product. */
  multipleProducts?: boolean
  /** False: takes no characters but an official one that it brings itself. */
  characters?: boolean
}

interface MadeByAI {
  capabilities?: TemplateCapabilities
  officialCharacterId?: number
  /** False while the official character that the template brings cannot be used. */
  officialCharacterAvailable?: boolean
}

type Described = Localized<'name'> & Localized<'description'>

export interface StyleTemplate extends Described, MadeByAI {
  type: 'image' | 'menu'
  /** "auto" for the automatic menu style. */
  styleKey: string
  demoVertical?: string
  demoHorizontal?: string
  orientations?: TemplateOrientation[]
  scenes?: string[]
}

export interface VideoScriptTemplate extends Described, MadeByAI {
  id: number
  isShown?: boolean
  orientations?: TemplateOrientation[]
  coverVertical?: string
  coverHorizontal?: string
  previewVideoVertical?: string
  previewVideoHorizontal?: string
  /** Seconds, for both orientations; else each has its own. */
  durationSeconds?: number
  durationVertical?: number
  durationHorizontal?: number
  name?: string
  scenes?: string[]
}

/** A place in a layout, in fractions of its width and height. */
export interface LayoutSlot {
  /** A "product", the "logo", or a text: the "topLabel" or, for any other key, the text at the bottom. */
  key: string
  x: number
  y: number
  w: number
  h: number
  /** Which product stands here, counted from 0. */
  index?: number
  /** Texts are centred unless they say "left". */
  align?: string
}

export interface LayoutSchema {
  slots: LayoutSlot[]
}

export interface LayoutTemplate {
  id: number
  type: string
  status: string
  code: string
  name: string
  productCount: number
  orientation: TemplateOrientation
  aspectRatios?: string[]
  /** A finished ad in this layout. */
  previewUrl?: string
  schema: LayoutSchema
  capabilities?: TemplateCapabilities
}

/** A layout that can be drawn. */
export function readLayoutTemplate(value: unknown): LayoutTemplate | null {
  const layout = readAsIs<LayoutTemplate>(value)
  return Array.isArray(layout?.schema?.slots) ? layout : null
}

export interface CanvasTemplate extends Described {
  id: number
  code: string
  orientation: TemplateOrientation
  coverUrl: string
  revision?: number | string
  productSlotCount?: number
  scenes?: string[]
  /** The document that the canvas editor opens, as a record or its JSON text; only a single template brings it. */
  docJson?: unknown
}

export interface TemplateScene extends Localized<'name'> {
  key: string
}

/** A picture that an ad can stand in front of. */
export interface BackdropItem extends Described {
  id: number
  code: string
  imageUrl: string
}

/** A row's text in exactly one language, trimmed; empty where there is none. */
export function textIn<Field extends string>(
  row: Localized<Field>,
  field: Field,
  locale: LocaleCode,
): string {
  return asText(row[`${field}${SUFFIXES[locale]}`]).trim()
}

/** As `textIn`, but an Arabic page shows English before nothing. */
export function localText<Field extends string>(
  row: Localized<Field>,
  field: Field,
  locale: LocaleCode,
): string {
  return textIn(row, field, locale) || (locale === 'ar' ? textIn(row, field, 'en-US') : '')
}

/** A row's names in all languages, for the search. */
export function everyName(row: Localized<'name'>): string[] {
  return (['zh-CN', 'zh-HK', 'en-US', 'ar'] as const)
    .map((locale) => textIn(row, 'name', locale))
    .filter(Boolean)
}
