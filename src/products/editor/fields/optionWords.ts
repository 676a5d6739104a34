import { shallowRef } from 'vue'
import { SUPPORTED_LOCALES, textsInEveryLocale } from '@/core/messages/catalog'

const textIn = shallowRef<Awaited<ReturnType<typeof textsInEveryLocale>> | null>(null)

/** Fetches the options in the other languages: a product may have been saved in any of them. */
export async function loadOptionWords(): Promise<void> {
  textIn.value ??= await textsInEveryLocale('product')
}

/** An option in all languages; nothing before they are there. */
export function optionWords(texts: string, option: string): string[] {
  const read = textIn.value
  return read ? SUPPORTED_LOCALES.map((locale) => read(locale, `product.${texts}.${option}`)) : []
}
