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
  labelKey?: string
  descKey?: string
  demos: PerOrientation<string>
  label?: string
  description?: string
  scenes?: readonly string[]
  orientations?: readonly TemplateOrientation[]
  capabilities?: TemplateCapabilities
  officialCharacterId?: number
  officialCharacterAvailable?: boolean
}

function known(type: StyleType, id: string, labelKey: string): StyleEntry {
  const demo = (orientation: TemplateOrientation) => styleDemoUrl(type, id || 'auto', orientation)
  return {
    id,
    labelKey,
    descKey: `${labelKey}Desc`,
    demos: { vertical: demo('vertical'), horizontal: demo('horizontal') },
  }
}

/** Shown while the service cannot say which styles there are. */
export const IMAGE_STYLES: readonly StyleEntry[] = [
  known('image', 'auto', 'adFlow.styleAuto'),
  known('image', 'festive', 'adFlow.styleFestive'),
  known('image', 'formal', 'adFlow.styleFormal'),
  known('image', 'neutral', 'adFlow.styleNeutral'),
  known('image', 'tech', 'adFlow.styleTech'),
  known('image', 'anime', 'adFlow.styleAnime'),
  known('image', 'illustration', 'adFlow.styleIllustration'),
  known('image', 'ink', 'adFlow.styleInk'),
  known('image', 'classic', 'adFlow.styleClassic'),
  known('image', 'cyberpunk', 'adFlow.styleCyberpunk'),
  known('image', 'guochao', 'adFlow.styleGuochao'),
  known('image', 'mena_majlis', 'adFlow.styleMenaMajlis'),
  known('image', 'mena_ramadan', 'adFlow.styleMenaRamadan'),
  known('image', 'mena_cafe', 'adFlow.styleMenaCafe'),
  known('image', 'mena_modern_retail', 'adFlow.styleMenaModernRetail'),
]

export const MENU_STYLES: readonly StyleEntry[] = [
  known('menu', '', 'adEdit.menuStyleAuto'),
  known('menu', 'chinese', 'adEdit.menuStyleChinese'),
  known('menu', 'western', 'adEdit.menuStyleWestern'),
  known('menu', 'tech', 'adEdit.menuStyleTech'),
  known('menu', 'cartoon', 'adEdit.menuStyleCartoon'),
  known('menu', 'ink', 'adEdit.menuStyleInk'),
  known('menu', 'illustration', 'adEdit.menuStyleIllustration'),
  known('menu', 'minimal', 'adEdit.menuStyleMinimal'),
  known('menu', 'festive', 'adEdit.menuStyleFestive'),
  known('menu', 'japanese', 'adEdit.menuStyleJapanese'),
  known('menu', 'retro', 'adEdit.menuStyleRetro'),
  known('menu', 'mena_grill', 'adEdit.menuStyleMenaGrill'),
  known('menu', 'mena_sweets', 'adEdit.menuStyleMenaSweets'),
  known('menu', 'mena_hospitality', 'adEdit.menuStyleMenaHospitality'),
]

/** The id that a service row has here. */
export function styleIdOf({ type, styleKey }: Pick<StyleTemplate, 'type' | 'styleKey'>): string {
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
  const merged = rows.flatMap((row): StyleEntry[] => {
    if (row.type !== type || !STYLE_KEY_PATTERN.test(row.styleKey)) return []
    const id = styleIdOf(row)
    const base = table.find((entry) => entry.id === id)
    const demos = {
      vertical: row.demoVertical?.trim() || base?.demos.vertical || '',
      horizontal: row.demoHorizontal?.trim() || base?.demos.horizontal || '',
    }
    const orientations = offeredOrientations(row.orientations).filter(
      (orientation) => base || demos[orientation],
    )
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
  return merged.length ? merged : table
}

const cache = listCache<StyleTemplate>()

export function loadStyleTemplates(type: StyleType, styleKey = '', force = false): Promise<StyleTemplate[]> {
  const wanted = styleKey.trim()
  return cache.load([type, wanted], () => listStyleTemplates(type, wanted), force)
}

export const clearStyleTemplateCache = cache.clear
