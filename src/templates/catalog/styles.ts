/*
 * Holds the app's own tables of image and menu styles and lays the service's rows over them. Rows
 * come through loadStyleTemplates, which keeps each answer in one cache for the whole app, and
 * mergeStyleTemplates then turns them into entries for one language. The two sides meet by id,
 * where the automatic menu style is the empty text here and "auto" in the service's rows and the
 * demo pictures.
 */
import { styleDemoUrl } from '@/core/media/imageUrl'
import type { LocaleCode } from '@/core/messages/catalog'
import { listStyleTemplates } from './api'
import type { PerOrientation } from './item'
import { STYLE_KEY_PATTERN } from './keys'
import type { TemplateOrientation } from './keys'
import { listCache } from './listCache'
import { offeredOrientations } from './ratios'
import { localText, type StyleTemplate, type TemplateCapabilities } from './rows'

type StyleType = StyleTemplate['type']

/** A look for ads or menus: one that the app knows, one of the service, or the first with the second's words. */
export interface StyleEntry {
  /** Empty for the automatic menu style. */
  id: string
  /**
   * The message keys come from the app's tables and stay on a merged entry beside the service's
   * own texts.
   */
  labelKey?: string
  descKey?: string
  /**
   * Either side can be empty after a merge with `partial`.
   */
  demos: PerOrientation<string>
  /**
   * Undefined where the row has no name for the language, whereas a missing description becomes an
   * empty text.
   */
  label?: string
  description?: string
  scenes?: readonly string[]
  /**
   * Missing on entries straight from the tables; a merge always sets it.
   */
  orientations?: readonly TemplateOrientation[]
  capabilities?: TemplateCapabilities
  officialCharacterId?: number
  officialCharacterAvailable?: boolean
}

/**
 * The name completes the message keys: "Tech" gives "adFlow.styleTech" and "adFlow.styleTechDesc".
 */
const knownImage = (id: string, name: string) =>
  known('image', id, { labelKey: `adFlow.style${name}`, descKey: `adFlow.style${name}Desc` })

const knownMenu = (id: string, name: string) =>
  known('menu', id, { labelKey: `adEdit.menuStyle${name}`, descKey: `adEdit.menuStyle${name}Desc` })

function known(type: StyleType, id: string, texts: Pick<StyleEntry, 'labelKey' | 'descKey'>): StyleEntry {
  // Only the automatic menu style has an empty id, and its pictures are filed under "auto".
  const demo = (orientation: TemplateOrientation) => styleDemoUrl(type, id || 'auto', orientation)
  return {
    id,
    ...texts,
    demos: { vertical: demo('vertical'), horizontal: demo('horizontal') },
  }
}

/** Shown while the service cannot say which styles there are. */
export const IMAGE_STYLES: readonly StyleEntry[] = [
  knownImage('auto', 'Auto'),
  knownImage('festive', 'Festive'),
  knownImage('formal', 'Formal'),
  knownImage('neutral', 'Neutral'),
  knownImage('tech', 'Tech'),
  knownImage('anime', 'Anime'),
  knownImage('illustration', 'Illustration'),
  knownImage('ink', 'Ink'),
  knownImage('classic', 'Classic'),
  knownImage('cyberpunk', 'Cyberpunk'),
  knownImage('guochao', 'Guochao'),
  knownImage('mena_majlis', 'MenaMajlis'),
  knownImage('mena_ramadan', 'MenaRamadan'),
  knownImage('mena_cafe', 'MenaCafe'),
  knownImage('mena_modern_retail', 'MenaModernRetail'),
]

export const MENU_STYLES: readonly StyleEntry[] = [
  knownMenu('', 'Auto'),
  knownMenu('chinese', 'Chinese'),
  knownMenu('western', 'Western'),
  knownMenu('tech', 'Tech'),
  knownMenu('cartoon', 'Cartoon'),
  knownMenu('ink', 'Ink'),
  knownMenu('illustration', 'Illustration'),
  knownMenu('minimal', 'Minimal'),
  knownMenu('festive', 'Festive'),
  knownMenu('japanese', 'Japanese'),
  knownMenu('retro', 'Retro'),
  knownMenu('mena_grill', 'MenaGrill'),
  knownMenu('mena_sweets', 'MenaSweets'),
  knownMenu('mena_hospitality', 'MenaHospitality'),
]

/** The id that a service row has here. */
export function styleIdOf({ type, styleKey }: Pick<StyleTemplate, 'type' | 'styleKey'>): string {
  // Only menus are translated; an image style "auto" keeps its id, as IMAGE_STYLES lists it under
  // that name.
  return type === 'menu' && styleKey === 'auto' ? '' : styleKey
}

/**
 * The styles of the service over those that the app knows. A style of its own needs demo pictures: for both
 * orientations, or with `partial` for each that it is shown in. Without any usable row the app's own table stands.
 */
export function mergeStyleTemplates(
  type: StyleType,
  table: readonly StyleEntry[],
  rows: readonly StyleTemplate[],
  locale: LocaleCode,
  { partial = false } = {},
): readonly StyleEntry[] {
  // The result follows the order of the rows, not of the table, and a known style that no row
  // mentions is left out as soon as one row is usable.
  const merged = rows.flatMap((row): StyleEntry[] => {
    if (row.type !== type || !STYLE_KEY_PATTERN.test(row.styleKey)) return []
    const id = styleIdOf(row)
    const base = table.find((entry) => entry.id === id)
    // A blank address counts as none, so the app's own picture steps in for each side separately.
    const demos = {
      vertical: row.demoVertical?.trim() || base?.demos.vertical || '',
      horizontal: row.demoHorizontal?.trim() || base?.demos.horizontal || '',
    }
    // A known style keeps every orientation that the row offers; a new one loses those without a
    // picture. A new row with only `demoVertical` and no `orientations` is offered in both and
    // ends with "vertical" alone.
    const orientations = offeredOrientations(row.orientations).filter(
      (orientation) => base || demos[orientation],
    )
    // That same row is shown with `partial` and dropped without it, since the strict rule wants
    // both pictures of a new style.
    const isShown = partial ? orientations.length > 0 : base || (demos.vertical && demos.horizontal)
    if (!isShown) return []
    return [
      {
        ...base,
        id,
        label: localText(row, 'name', locale) || undefined,
        description: localText(row, 'description', locale),
        demos,
        orientations,
        scenes: row.scenes ?? [],
        capabilities: row.capabilities,
        officialCharacterId: row.officialCharacterId,
        officialCharacterAvailable: row.officialCharacterAvailable,
      },
    ]
  })
  // Here the table itself is returned, so its entries carry no orientations, scenes or
  // capabilities.
  return merged.length ? merged : table
}

/**
 * No limit on entries: lists stay until they are cleared, each under its type, style, language,
 * currency and region.
 */
const cache = listCache<StyleTemplate>()

export function loadStyleTemplates(type: StyleType, styleKey = '', force = false): Promise<StyleTemplate[]> {
  // Trimmed before it becomes part of the cache key, so " tech " and "tech" share one request.
  const wanted = styleKey.trim()
  return cache.load([type, wanted], () => listStyleTemplates(type, wanted), force)
}

/**
 * Can be passed on bare, as it does not use `this`. A request under way still answers its callers
 * but is no longer kept.
 */
export const clearStyleTemplateCache = cache.clear
