import type { TemplateOrientation } from './keys'
import type { LayoutTemplate, TemplateCapabilities } from './rows'

export type PerOrientation<T> = Record<TemplateOrientation, T>

interface CatalogEntry {
  /** Kind and id: see `templateItemKey`. */
  key: string
  media: 'image' | 'video'
  name: string
  /** Empty for layouts. */
  description: string
  /** More words that the search finds; never shown. */
  aliases?: readonly string[]
  /** What the template can produce, the preferred one first; never empty. */
  ratios: readonly string[]
  /** Addresses of pictures, empty where there is none. */
  covers: PerOrientation<string>
  /** Scene keys. */
  scenes: readonly string[]
  capabilities?: TemplateCapabilities
  /** A character that comes with the template. */
  officialCharacterId?: number
  officialCharacterAvailable?: boolean
}

export interface StyleItem extends CatalogEntry {
  kind: 'image' | 'menu'
  /** Empty for the automatic menu style. */
  styleKey: string
}

export interface VideoItem extends CatalogEntry {
  kind: 'video'
  videoId: number
  videos: PerOrientation<string>
  /** Seconds of the sample videos. */
  durations: Partial<PerOrientation<number>>
}

export interface LayoutItem extends CatalogEntry {
  kind: 'layout'
  layout: LayoutTemplate
}

/** Edited by hand on the canvas; the other kinds are made by AI. */
export interface CanvasItem extends CatalogEntry {
  kind: 'canvas'
  canvasId: number
  revision?: number | string
  productSlotCount: number
}

/** One template of any kind, as every screen shows it. */
export type TemplateCatalogItem = StyleItem | VideoItem | LayoutItem | CanvasItem
