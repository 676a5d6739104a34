import { shallowRef } from 'vue'
import { SUPPORTED_LOCALES, t, textsInEveryLocale } from '@/core/messages/catalog'
import type { Texts } from '@/core/messages/readTexts'

type TextIn = Awaited<ReturnType<typeof textsInEveryLocale>>

const files = import.meta.glob<Texts>('../messages/*/*.json', { import: 'default' })

const textIn = shallowRef<TextIn | null>(null)

/** Fetches our names of templates in the other languages: whoever searches may type any of them. */
export async function loadSearchWords(): Promise<void> {
  if (textIn.value) return
  try {
    textIn.value = await textsInEveryLocale(files)
  } catch {
    // The search then knows the app's language alone.
  }
}

/** A name in all languages, as far as they are there. */
export function inEveryLanguage(key: string, values: Record<string, unknown> = {}): string[] {
  const read = textIn.value
  return read ? SUPPORTED_LOCALES.map((locale) => read(locale, key, values)) : [t(key, values)]
}
