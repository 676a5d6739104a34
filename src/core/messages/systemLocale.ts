export const SUPPORTED_LOCALES = ['zh-HK', 'zh-CN', 'en-US', 'ar'] as const
export type LocaleCode = (typeof SUPPORTED_LOCALES)[number]

export function isLocaleCode(value: unknown): value is LocaleCode {
  return SUPPORTED_LOCALES.some((code) => code === value)
}

/** The locale that fits the system's language best; Traditional Chinese where none does. */
export function detectLocale(tag: string = globalThis.navigator?.language ?? ''): LocaleCode {
  const language = tag.toLowerCase()
  if (/^ar($|[-_])/.test(language)) return 'ar'
  if (language.startsWith('en')) return 'en-US'
  if (/hant|hk|tw|mo/.test(language)) return 'zh-HK'
  if (/hans|cn|sg/.test(language)) return 'zh-CN'
  return 'zh-HK'
}
