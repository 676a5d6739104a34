import { SUPPORTED_CURRENCIES } from '@/core/format/money'
import { LANGUAGE_OPTIONS, LOCALE_SYSTEM, t } from '@/core/messages/catalog'
import { TEMPLATE_REGIONS } from '@/templates/catalog/region'
import { ACCOUNT_TIME_ZONES } from './timeZones'

/** In the order of their rows. */
export const PREFERENCES = ['language', 'templateRegion', 'currency', 'timezone'] as const
export type Preference = (typeof PREFERENCES)[number]

export interface Choice {
  value: string
  label: string
  /** A second line. */
  sub?: string
}

interface PreferenceTexts {
  title: string
  /** Of the sheet that offers the choices. */
  sheetTitle: string
  note?: string
}

/** The keys of the words around the choices. */
export const PREFERENCE_TEXTS = {
  language: { title: 'set.interfaceLanguage', sheetTitle: 'set.languageSheet' },
  templateRegion: {
    title: 'set.templateRegionPref',
    sheetTitle: 'set.templateRegionSheet',
    note: 'set.templateRegionLocal',
  },
  currency: { title: 'set.currencyPref', sheetTitle: 'set.currencySheet', note: 'set.currencyLocal' },
  timezone: { title: 'set.accountTimezone', sheetTitle: 'set.timezoneSheet', note: 'set.timezoneNote' },
} as const satisfies Record<Preference, PreferenceTexts>

/** What can be chosen. A time zone set elsewhere is offered as well, by its name alone. */
export function choicesOf(preference: Preference, current: string): readonly Choice[] {
  switch (preference) {
    case 'language':
      return [{ value: LOCALE_SYSTEM, label: t('set.followSystem') }, ...LANGUAGE_OPTIONS]
    case 'templateRegion':
      return TEMPLATE_REGIONS.map((value) => ({ value, label: t(`tpl.region_${value}`) }))
    case 'currency':
      return SUPPORTED_CURRENCIES.map((value) => ({ value, label: t(`set.currencies.${value}`) }))
    case 'timezone': {
      const zones = ACCOUNT_TIME_ZONES.map(({ id, name }) => ({
        value: id,
        label: t(`set.zones.${name}`),
        sub: id,
      }))
      return zones.some(({ value }) => value === current)
        ? zones
        : [...zones, { value: current, label: current }]
    }
  }
}

export function choiceLabel(preference: Preference, current: string): string {
  return choicesOf(preference, current).find(({ value }) => value === current)?.label ?? current
}
