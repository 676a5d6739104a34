import { listed } from '@/core/text/joined'
import type { CreationItem } from '../draft/creationItem'
import { currentPrices, isForSeveral, NAME, namingWords, subjectOf } from './currentPrices'
import { hasOfferRule, plainWords } from './priceWords'

/** Tells which items a price in the merchant's words belongs to. */
export interface StatedPrice {
  /** As they stand in the text, with what separates them from the next. */
  words: string
  /** Two pieces about the same thing have the same. */
  subject: string
  items: CreationItem[]
  /** Nothing is named, so it holds for every item. */
  isForAll: boolean
  /** It changes no item's price, as all does that states none. */
  isOffer: boolean
  /** With its currency, as far as that is named; empty where there are several. */
  price: string
}

const compared = (text: string) =>
  plainWords(text)
    .toLowerCase()
    .replace(/[\s·]+/g, ' ')
    .trim()

interface Named {
  item: CreationItem
  /** With its size, and without. */
  names: readonly string[]
}

const named = (item: CreationItem): Named => {
  const { name, specification } = item
  return { item, names: [compared(listed(name, specification)), compared(name)] }
}

/** `names` are those of all items, the longest first: "beef noodles" before "noodles". */
function findNames(words: string, names: readonly string[]) {
  let text = compared(words)
  const found = new Set<string>()
  for (const name of names) {
    if (!name || !text.includes(name)) continue
    found.add(name)
    text = text.replaceAll(name, NAME)
  }
  return { found, ...currentPrices(text) }
}

function readPrice(words: string, items: readonly Named[], names: readonly string[]): StatedPrice {
  const { found, prices, beside } = findNames(words, names)
  const price = prices.length === 1 ? (prices[0] ?? '').trim() : ''
  const read = { words, price, items: [], isForAll: false, isOffer: false }
  if (prices.length === 0 || isForSeveral(beside))
    return { ...read, isOffer: true, subject: compared(words).replace(price, '') }
  const subject = subjectOf(beside)
  const those = (isMeant: (names: readonly string[]) => boolean) =>
    items.filter((one) => isMeant(one.names)).map(({ item }) => item)
  if (found.size > 0) return { ...read, subject, items: those((own) => own.some((name) => found.has(name))) }
  // Who sells "Signature beef noodles" calls them "beef noodles".
  const others = namingWords(beside)
  const meant = those(([name = '']) => others.every((word) => name.includes(word)))
  return { ...read, subject, items: meant, isForAll: others.length === 0 }
}

/** Up to a mark that separates two prices, which a comma among digits doesn't. */
const parts = /(?:[^\n,，;；、،]|[,،](?=\d))*(?:[\n，;；、]|[,،](?!\d))|[^\n]+$/g

/** The whole text, in pieces of one price each. */
export function statedPrices(text: string, items: readonly CreationItem[]): StatedPrice[] {
  const known = items.map(named)
  const names = known.flatMap((item) => item.names).sort((one, other) => other.length - one.length)
  const hasPrice = (words: string) => findNames(words, names).prices.length > 0
  const all = text.match(parts) ?? []
  const pieces: string[] = []
  let begun = ''
  for (const [place, part] of all.entries()) {
    begun += part
    const isLast = part.endsWith('\n') || place === all.length - 1
    if (!hasPrice(part) && !isLast) continue
    const before = pieces.at(-1) ?? '\n'
    // "until Sunday" belongs to the price before it.
    const goesOn = !before.endsWith('\n') && !hasPrice(begun) && !hasOfferRule(begun)
    if (goesOn) pieces[pieces.length - 1] = before + begun
    else pieces.push(begun)
    begun = ''
  }
  return pieces.map((words) => readPrice(words, known, names))
}

/** The same words with another amount. */
export function withAmount({ words, price }: StatedPrice, amount: string): string {
  const form = price.replace(/[.$]/g, String.raw`\$&`).replaceAll(' ', String.raw`\s*`)
  const place = new RegExp(String.raw`(?<!\d)${form}(?!\d)`, 'i')
  const text = place.test(words) ? words : plainWords(words)
  return text.replace(place, (found) => found.replace(/\d[\d.,]*/, amount))
}
