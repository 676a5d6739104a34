import { onMounted, shallowRef } from 'vue'
import { SUPPORTED_LOCALES, t, textsInEveryLocale } from '@/core/messages/catalog'

type TextIn = Awaited<ReturnType<typeof textsInEveryLocale>>

const NAMESPACES = ['tpl', 'adFlow', 'adEdit']

const textIn = shallowRef<TextIn | null>(null)

/**
 * Gives a name of ours in all languages: whoever searches may type any of them. Until they are there, and without a
 * connection, it gives the name in the app's language alone.
 */
export function useSearchWords(): (key: string, values?: Record<string, unknown>) => string[] {
  onMounted(async () => {
    if (textIn.value) return
    try {
      const [read] = await Promise.all(NAMESPACES.map(textsInEveryLocale))
      textIn.value = read ?? null
    } catch {
      // The next screen tries again.
    }
  })
  return (key, values = {}) => {
    const read = textIn.value
    return read ? SUPPORTED_LOCALES.map((locale) => read(locale, key, values)) : [t(key, values)]
  }
}
