import { listed } from '@/core/text/joined'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemPriceAmount, priceLine } from '../draft/itemPrices'
import type { OlderPrices } from './dialogueState'
import { priceReader } from './priceLines'
import { mentionsPrice, numbersIn, pricesIn } from './priceWords'

/** What an ad says of prices: a line for each dish that shows one, and the merchant's own words. */

type Items = readonly CreationItem[]

export const linesOf = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)

/** Of a text that is mostly known, the lines that aren't. */
export function otherLines(text: string, known: string): string {
  const lines = linesOf(known)
  return linesOf(text)
    .filter((line) => !lines.includes(line))
    .join('\n')
}

type Shown = Pick<CreationDraft, 'currency' | 'language'> & { items: Items }

const dishLines = ({ items, currency, language }: Shown) =>
  items.flatMap((item) => {
    const amount = itemPriceAmount(item)
    return amount === null ? [] : listed(item.name, item.specification, priceLine(amount, currency, language))
  })

/** All that the ad says of prices, the merchant's own words last. */
export const shownPrices = (shown: Shown, words = '') => [...dishLines(shown), ...linesOf(words)].join('\n')

/** What the ad may say while something older stands beside something newer. What differs comes first. */
export function priceChoices(
  shown: Shown,
  words: string,
  older: OlderPrices,
): { newer: string; both: string } {
  const disputed = [...older.items, ...older.changed]
  const text = (items: Items, lines: string[]) =>
    [
      ...dishLines({ ...shown, items: items.filter(({ key }) => disputed.includes(key)) }),
      ...lines,
      ...dishLines({ ...shown, items: items.filter(({ key }) => !disputed.includes(key)) }),
    ].join('\n')
  return {
    newer: text(
      shown.items.filter(({ key }) => !older.items.includes(key)),
      linesOf(words).filter((line) => !older.words.includes(line)),
    ),
    both: text(shown.items, linesOf(words)),
  }
}

/** What is said without an amount: "buy one, get one free". */
export function offersIn(draft: CreationDraft, words: string): string {
  const { hasAmount } = priceReader(draft)
  return linesOf(words)
    .filter((line) => !hasAmount(line))
    .join('\n')
}

/** The lines of the copy that say a price. Years and times stand in it, too. */
export function pricesInCopy(draft: CreationDraft): string {
  const { dishPrices } = priceReader(draft)
  const lines = linesOf(draft.facts).filter((line) => mentionsPrice(line) || dishPrices(line))
  return lines.join('\n')
}

/** What the copy and the headline ask, where the ad shows other prices. */
export function otherAmounts(draft: CreationDraft): string[] {
  const { theme, facts, items, method, dialogue } = draft
  const words = method === 'template' ? '' : (dialogue?.priceText ?? '')
  const shown = [...items.flatMap((item) => itemPriceAmount(item) ?? []), ...numbersIn(words)]
  const { dishPrices } = priceReader(draft)
  const asked = linesOf(`${theme}\n${facts}`).flatMap((line) => {
    const prices = pricesIn(line)
    return prices.length > 0 ? prices : (dishPrices(line) ?? []).map(({ amount }) => String(amount))
  })
  const isOther = (price: string) => shown.length > 0 && !numbersIn(price).some((one) => shown.includes(one))
  return [...new Set(asked)].filter(isOther)
}
