import { plainDigits } from '@/core/text/digits'
import type { CreationItem } from '../draft/creationItem'
import { plainWords } from './priceWords'
import {
  findPrices,
  hasCondition,
  isForSeveral,
  kindIn,
  namesIn,
  nameSign,
  namingWords,
} from './currentPrices'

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
  /** A name may stand on a line of its own, and its price below. */
  let above = ''
  for (const { index, 0: sentence } of plain.matchAll(sentences)) {
    const found = findPrices(sentence)
    const first = found[0]
    const last = found.at(-1)
    if (!first || !last) {
      if (sentence.trim()) above = sentence
      continue
    }
    // "HK$15 for tea and HK$20 for cake"
    const isPriceFirst =
      namesIn(sentence.slice(0, first.start)).length === 0 && namesIn(sentence.slice(last.end)).length > 0
    for (const [place, { start, end }] of found.entries()) {
      const before = sentence.slice(found[place - 1]?.end ?? 0, start)
      const after = sentence.slice(end, found[place + 1]?.start)
      const isBare =
        place === 0 && !/\p{L}/u.test(before) && namesIn(above).length > 0 && namesIn(before).length === 0
      const about = isPriceFirst ? after : isBare ? above : before
      const stated = { start: index + start, end: index + end, price: text.slice(index + start, index + end) }
      read.push({ ...stated, ...subjectOf(about, before, after, place > 0 ? read.at(-1) : undefined) })
    }
    above = ''
  }
  return read

  function subjectOf(about: string, before: string, after: string, last?: StatedPrice) {
    // "Fresh from our kitchen, everything HK$30"
    const near = about.split(/[,，、،](?!\d)/).findLast((part) => /[\p{L}\d\ue000-\uf8ff]/u.test(part)) ?? ''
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
    if (isForSeveral(before, after)) return { ...nothing, isOffer: true }
    const named = about.split(/[,，、،&/／]|\b(?:and|or)\b|[同和跟與与或]|\sو/u).flatMap((phrase) => {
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
    /\p{Script=Latin}/u.test(word) ? one === word.toLowerCase() : one.includes(word.replace(/^ال/, '')),
  )

export function statedPrices(text: string, items: readonly CreationItem[]): StatedPrice[] {
  const names = [...new Set(items.map(({ name }) => name.trim()).filter(Boolean))]
  return readPrices(text, withSigns(text, names), items, names)
}

const amountIn = (price: string) => /\d[\d.,٫]*(?:\s*[-–~]\s*\d[\d.,٫]*)?/.exec(plainWords(price))?.[0]

/** An old price with another amount, in its own currency where that is named. */
export function withAmount(old: string, now: string): string {
  const [before, amount] = [amountIn(old), amountIn(now)]
  return before && amount ? plainWords(old).replace(before, amount) : now
}
