import { LANGUAGE_OPTIONS, type LocaleCode } from '@/core/messages/catalog'
import { isLocaleCode } from '@/core/messages/systemLocale'

/** The AI writes in the languages that the app speaks. */
export type GenerationLanguage = LocaleCode
export const GENERATION_LANGUAGES = LANGUAGE_OPTIONS
export const DEFAULT_GENERATION_LANGUAGE = 'zh-HK' satisfies GenerationLanguage

export const isGenerationLanguage: (value: unknown) => value is GenerationLanguage = isLocaleCode

export function normalizeGenerationLanguage(value: unknown): GenerationLanguage {
  return isGenerationLanguage(value) ? value : DEFAULT_GENERATION_LANGUAGE
}

/** The language's own name for itself. */
export function generationLanguageLabel(code: string): string {
  return GENERATION_LANGUAGES.find(({ value }) => value === code)?.label ?? code
}
