import { plainDigits } from '@/core/text/digits'
import type { CreationItem } from '../draft/creationItem'
import {
  findPrices,
  hasCondition,
  isBesideName,
  isForEverything,
  isForSeveral,
  kindIn,
  namesIn,
  nameSign,
  namingWords,
} from './currentPrices'
import { mentionsPrice, plainWords } from './priceWords'

/** A price in the merchant's words, and what it belongs to. */
export interface StatedPrice {
  start: number
  end: number
  /** As it stands there. */
  price: string
  /** In the order in which they are named. */
  items: CreationItem[]
  /** Nothing is named, so it holds for every item. */
  isForAll: boolean
  /** It changes no item's price. */
  isOffer: boolean
  /** Nothing beside it says when it holds, or for whom. */
  isPlain: boolean
  /** Nothing else stands between the name and the price. */
  isBeside: boolean
  /** Large or small, hot or iced. */
  kind: string
  /** What is named and is no item: another dish, or all that are large. */
  subject: string
}

const sentences = /(?:[^\n.。!！?？;；]|\.(?=\S)|(?<!\p{L})\.)+/gu
const escaped = (text: string) => text.replace(/[$()*+.?[\\\]^{|}]/g, String.raw`\$&`)

/** The text with a sign in place of each letter of an item's name, the longest names first: "beef noodles" before "noodles". */
function withSigns(text: string, names: readonly string[]): string {
  const order = names.map((_, place) => place)
  order.sort((one, other) => (names[other]?.length ?? 0) - (names[one]?.length ?? 0))
  return order.reduce((words, place) => {
    const name = escaped(names[place] ?? '').replace(/\s+/g, String.raw`\s+`)
    const form = new RegExp(String.raw`(?<!\p{Script=Latin})${name}(?:e?s)?(?!\p{Script=Latin})`, 'giu')
    return words.replace(form, (found) => nameSign(place).repeat(found.length))
  }, plainDigits(text))
}

function readPrices(text: string, plain: string, items: readonly CreationItem[], names: readonly string[]) {
  const read: StatedPrice[] = []
  /** A name may stand on a line of its own, and its price below: "Our milk tea! Only HK$15." */
  let above = ''
  for (const { index, 0: sentence } of plain.matchAll(sentences)) {
    const found = findPrices(sentence)
    const first = found[0]
    const last = found.at(-1)
    if (!first || !last) {
      if (namesIn(sentence).length > 0) above = sentence
      continue
    }
    // "HK$15 for tea and HK$20 for cake"
    const isPriceFirst =
      namesIn(sentence.slice(0, first.start)).length === 0 && namesIn(sentence.slice(last.end)).length > 0
    for (const [place, { start, end }] of found.entries()) {
      const before = sentence.slice(found[place - 1]?.end ?? 0, start)
      const after = sentence.slice(end, found[place + 1]?.start)
      const previous = place > 0 ? read.at(-1) : undefined
      const isUnnamed = namesIn(before).length === 0
      const isBare = !previous && isUnnamed && namingWords(before).length === 0 && !isForEverything(before)
      let about = isPriceFirst ? after : before
      if (isUnnamed && previous?.isOffer) about = sentence.slice(0, start)
      else if (!isPriceFirst && isBare && above) about = above
      const stated = { start: index + start, end: index + end, price: text.slice(index + start, index + end) }
      const isBeside = isBesideName(before, isPriceFirst ? after : '', mentionsPrice(stated.price))
      read.push({ ...stated, isBeside, ...subjectOf(about, before, after, previous) })
    }
    if (namesIn(sentence).length > 0) above = sentence
  }
  return read

  function subjectOf(about: string, before: string, after: string, last?: StatedPrice) {
    // "Fresh from our kitchen, everything HK$30"
    const near = lastPart(about)
    const [aside = ''] = after.split(/[,，、،](?!\d)/)
    const kind = kindIn(near) || kindIn(aside)
    const words = namingWords(near)
    const nothing = {
      items: [],
      isForAll: false,
      isOffer: false,
      isPlain: !hasCondition(`${near} ${aside}`),
      kind,
      subject: words.join(' ').toLowerCase(),
    }
    if (isForSeveral(lastPart(before), after)) return { ...nothing, isOffer: true }
    if (isForEverything(near) && namesIn(near).length + words.length === 0)
      return { ...nothing, items: [...items], isForAll: true }
    const named = namedPart(about)
      .split(/[,，、،&/／]|\b(?:and|or)\b|[同和跟與与或]|\sو/u)
      .flatMap((phrase) => {
        const known = namesIn(phrase).map((place) => names[place])
        if (known.length > 0) return items.filter(({ name }) => known.includes(name.trim()))
        // Who sells "Signature beef noodles" calls them "beef noodles".
        const own = namingWords(phrase)
        return own.length > 0 ? items.filter((item) => own.every((word) => isIn(word, item))) : []
      })
    const beside = `${near} ${aside}`.toLowerCase()
    const sized = named.filter(
      ({ specification }) => specification && beside.includes(specification.trim().toLowerCase()),
    )
    const meant = sized.length > 0 ? sized : named
    if (meant.length > 0) return { ...nothing, items: [...new Set(meant)] }
    if (words.length > 0) return nothing
    if (last && !last.isOffer && !last.isForAll && last.items.length > 0)
      return { ...nothing, items: last.items }
    return kind ? { ...nothing, subject: kind } : { ...nothing, items: [...items], isForAll: true }
  }
}

const wordsOf = (text: string) => text.toLowerCase().match(/\p{Script=Han}+|\p{L}+/gu) ?? []
/** Latin words are whole ones. */
const isIn = (word: string, { name, category }: CreationItem) =>
  wordsOf(`${name} ${category}`).some((one) =>
    /\p{Script=Latin}/u.test(word)
      ? `${one}s`.startsWith(word.toLowerCase()) && word.length >= one.length
      : one.includes(word.replace(/^ال/, '')),
  )

const partsOf = (text: string) =>
  text.split(/[,，、،](?!\d)/).filter((part) => /[\p{L}\d\ue000-\uf8ff]/u.test(part))
const lastPart = (text: string) => partsOf(text).at(-1) ?? ''

/** Of "Fresh today, noodles, rice and tea HK$20 each" all that names something for this price. */
function namedPart(text: string): string {
  const all = partsOf(text)
  let first = all.length - 1
  const has = (place: number, words: (text: string) => unknown[]) => words(all[place] ?? '').length > 0
  while (first > 0 && !has(first, namesIn) && !has(first, namingWords)) first -= 1
  while (first > 0 && has(first - 1, namesIn) && !has(first - 1, namingWords)) first -= 1
  return all.slice(first).join(',')
}

export function statedPrices(text: string, items: readonly CreationItem[]): StatedPrice[] {
  const names = [...new Set(items.map(({ name }) => name.trim()).filter(Boolean))]
  return readPrices(text, withSigns(text, names), items, names)
}

const amountIn = (price: string) => /\d[\d.,٫]*(?:\s*[-–~]\s*\d[\d.,٫]*)?/.exec(plainWords(price))?.[0]

export const isSameAmount = (one: string, other: string) => amountIn(one) === amountIn(other)

/** An old price with another amount, in its own currency where that is named. */
export function withAmount(old: string, now: string): string {
  const [before, amount] = [amountIn(old), amountIn(now)]
  return before && amount ? plainWords(old).replace(before, amount) : now
}
