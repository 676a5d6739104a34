import type { LocaleCode } from '@/core/messages/catalog'
import { SCENE_KEY_PATTERN } from './keys'
import { everyName, localText, textIn, type TemplateScene } from './rows'

/** What an ad is for, as a merchant would say it: an offer, a menu, a holiday. */
export interface Scene {
  key: string
  label: string
  /** In all languages, for the search. */
  names: readonly string[]
}

/** The scenes that the app can name itself while the service's list is missing. */
export const FALLBACK_SCENES = ['new', 'sale', 'menu', 'brand', 'festival'] as const

export function scenesOf(rows: readonly TemplateScene[], locale: LocaleCode): Scene[] {
  return rows
    .filter(({ key }) => SCENE_KEY_PATTERN.test(key))
    .map((row) => ({
      key: row.key,
      label:
        localText(row, 'name', locale) || (locale === 'ar' ? '' : textIn(row, 'name', 'zh-HK')) || row.key,
      names: everyName(row),
    }))
}
