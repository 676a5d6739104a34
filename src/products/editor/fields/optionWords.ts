import { shallowRef } from 'vue'
import { SUPPORTED_LOCALES, textsInEveryLocale } from '@/core/messages/catalog'
import type { Texts } from '@/core/messages/readTexts'

const files = import.meta.glob<Texts>('@/core/messages/product/*.json', { import: 'default' })
const textIn = shallowRef<Awaited<ReturnType<typeof textsInEveryLocale>> | null>(null)

/** Fetches the options in the other languages: a product may have been saved in any of them. */
export async function loadOptionWords(): Promise<void> {
  textIn.value ??= await textsInEveryLocale(files)
}

/** An option in all languages; nothing before they are there. */
export function optionWords(texts: string, option: string): string[] {
  const read = textIn.value
  return read ? SUPPORTED_LOCALES.map((locale) => read(locale, `product.${texts}.${option}`)) : []
}
