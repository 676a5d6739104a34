import { currentLocale, isRtlLocale } from '@/core/messages/catalog'

type Text = string | false | null | undefined

/** Facts in a text that is kept or sent. */
export const listed = (...texts: readonly Text[]) => texts.filter(Boolean).join(' · ')

function inOrder(texts: readonly Text[], separator: string): string {
  const facts = texts.filter(Boolean)
  if (!isRtlLocale() || facts.length < 2) return facts.join(separator)
  // Between Arabic words, Latin or Chinese ones would draw the number of the next fact to their other side. The mark in
  // front gives the line its direction, where that is taken from its words.
  return `\u200f${facts.map((fact) => `\u2068${fact}\u2069`).join(separator)}`
}

/** Short facts in a line on the screen; what is empty leaves no gap. */
export const joined = (...texts: readonly Text[]) => inOrder(texts, ' · ')

/** A name with its price, in a sentence on the screen. */
export const priced = (name: string, price: string) => inOrder([name, price], ' ')

/** Chinese sentences follow each other without a blank. */
export const joinedSentences = (...texts: readonly Text[]) =>
  texts.filter(Boolean).join(currentLocale().startsWith('zh') ? '' : ' ')
