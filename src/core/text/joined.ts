import { currentLocale, isRtlLocale } from '@/core/messages/catalog'

type Text = string | false | null | undefined

/** Facts in a text that is kept or sent. */
export const listed = (...texts: readonly Text[]) => texts.filter(Boolean).join(' · ')

/** Short facts in a line on the screen; what is empty leaves no gap. */
export function joined(...texts: readonly Text[]): string {
  // Between Arabic words, Latin or Chinese ones would draw the number of the next fact to their other side.
  return isRtlLocale() ? listed(...texts.map((text) => text && `\u2068${text}\u2069`)) : listed(...texts)
}

/** Chinese sentences follow each other without a blank. */
export const joinedSentences = (...texts: readonly Text[]) =>
  texts.filter(Boolean).join(currentLocale().startsWith('zh') ? '' : ' ')
