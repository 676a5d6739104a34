import { plainDigits } from '@/core/text/digits'
import { listed } from '@/core/text/joined'
import type { CreationItem } from '../draft/creationItem'
import {
  currentPrices,
  isForSeveral,
  isKind,
  namesIn,
  nameSign,
  namingWords,
  PRICE,
  subjectOf,
  typedAmount,
  withoutOthers,
} from './currentPrices'
import { hasOfferRule, plainWords } from './priceWords'

/** Tells which items a price in the merchant's words belongs to. */
export interface StatedPrice {
  /** As they stand in the text, with what separates them from the next. */
  words: string
  /** The end of these words that follows after a comma. */
  tail: string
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

interface Names {
  items: readonly CreationItem[]
  /** Of all items, with their sizes and without; the longest first: "beef noodles" before "noodles". */
  known: readonly string[]
}

const namesOf = ({ name, specification }: CreationItem) => [
  compared(listed(name, specification)),
  compared(name),
]

function namesOfAll(items: readonly CreationItem[]): Names {
  const known = new Set(items.flatMap(namesOf).filter(Boolean))
  return { items, known: [...known].sort((one, other) => other.length - one.length) }
}

/** In place of their names, so that "7 Up" has no digit. */
const signed = (text: string, { known }: Names, signOf: (place: number, name: string) => string = nameSign) =>
  known.reduce((words, name, place) => words.replaceAll(name, signOf(place, name)), text)
const pricesIn = (words: string, names: Names) => currentPrices(signed(compared(words), names))
const hasPrice = (words: string, names: Names) => pricesIn(words, names).prices.length > 0

interface Piece {
  head: string
  /** What follows after a comma and says no other price: "until Sunday". */
  tail: string
}

const formOf = (price: string) =>
  new RegExp(
    String.raw`(?<!\d)${price.replace(/[.$]/g, String.raw`\$&`).replaceAll(' ', String.raw`\s*`)}(?!\d)`,
    'i',
  )

function readPrice({ head, tail }: Piece, names: Names, before?: StatedPrice): StatedPrice {
  const { prices, beside } = pricesIn(head, names)
  const plain = prices.length === 1 ? (prices[0] ?? '').trim() : ''
  const [price = plain] = formOf(plain).exec(head) ?? []
  const read = { words: head + tail, tail, price, items: [], isForAll: false, isOffer: false }
  if (prices.length === 0 || isForSeveral(beside))
    return { ...read, isOffer: true, subject: compared(head).replace(plain, '') }
  const subject = subjectOf(beside)
  const those = (isMeant: (own: readonly string[]) => boolean) =>
    names.items.filter((item) => isMeant(namesOf(item)))
  // "Iced tea HK$15, best with our noodles" says nothing of what these cost.
  const [first = ''] = beside.split(PRICE)
  const found = [first, beside, signed(compared(tail), names)].map(namesIn).find(({ length }) => length > 0)
  const isFound = (name: string) => found?.some((place) => names.known[place] === name)
  if (found) return { ...read, subject, items: those((own) => own.some(isFound)) }
  const others = namingWords(beside)
  // "Iced tea large HK$22, small HK$15"
  const goesOn = before && !before.words.endsWith('\n') && !before.isOffer && !before.isForAll
  if (goesOn && others.every(isKind)) return { ...read, subject, items: before.items }
  // Who sells "Signature beef noodles" calls them "beef noodles".
  const meant = those(([name = '']) => others.every((word) => name.includes(word)))
  return { ...read, subject, items: meant, isForAll: others.length === 0 }
}

/** Up to a mark that separates two prices, which a comma among digits doesn't. */
const parts = /(?:[^\n,，;；、،]|[,،](?=\d))*(?:[\n，;；、]|[,،](?!\d))|[^\n]+$/g

/** "Tea HK$15 and cake HK$20" are two, and so are "HK$15 for tea and HK$20 for cake". */
function onePriceEach(part: string, names: Names): string[] {
  const plain = signed(plainDigits(part).toLowerCase(), names, (place, { length }) =>
    nameSign(place).repeat(length),
  )
  const amounts = [...withoutOthers(plain).matchAll(typedAmount)]
  const isNamed = (start: number, end?: number) => namesIn(plain.slice(start, end)).length > 0
  const endOf = ({ index, 0: { length } }: RegExpExecArray) => index + length
  const [first, last] = [amounts[0], amounts.at(-1)]
  if (!first || !last) return [part]
  const isPriceFirst = !isNamed(0, first.index) && isNamed(endOf(last))
  const cuts = isPriceFirst ? amounts.slice(1).map(({ index }) => index) : amounts.slice(0, -1).map(endOf)
  return [0, ...cuts].map((start, place) => part.slice(start, cuts[place]))
}

/** The whole text, in pieces of one price each. */
export function statedPrices(text: string, items: readonly CreationItem[]): StatedPrice[] {
  const names = namesOfAll(items)
  const all = (text.match(parts) ?? []).flatMap((part) => onePriceEach(part, names))
  const pieces: Piece[] = []
  let begun = ''
  for (const [place, part] of all.entries()) {
    begun += part
    const next = all[place + 1]
    const isEnd = next === undefined || part.endsWith('\n')
    if (!hasPrice(part, names)) {
      // A name may stand on a line of its own, and its price below.
      const isName = next !== undefined && namesIn(signed(compared(begun), names)).length > 0
      const below = isName ? pricesIn(next, names) : null
      if (!isEnd || (below?.prices.length && namingWords(below.beside).length === 0)) continue
    }
    const before = pieces.at(-1)
    const goesOn =
      before && !/\n$/.test(before.head + before.tail) && !hasPrice(begun, names) && !hasOfferRule(begun)
    if (goesOn) before.tail += begun
    else pieces.push({ head: begun, tail: '' })
    begun = ''
  }
  const prices: StatedPrice[] = []
  for (const piece of pieces) prices.push(readPrice(piece, names, prices.at(-1)))
  return prices
}

/** The same words with another price, in the old one's currency where that is named. */
export function withPrice({ words, price }: StatedPrice, now: string): string {
  if (!price || !now) return words
  const place = formOf(price)
  const text = place.test(words) ? words : plainWords(words)
  const [amount] = now.match(/\d[\d.,]*/) ?? []
  return text.replace(place, (old) => (amount && /\d/.test(old) ? old.replace(/\d[\d.,]*/, amount) : now))
}
