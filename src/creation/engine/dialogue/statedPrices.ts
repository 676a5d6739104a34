import { listed } from '@/core/text/joined'
import type { CreationItem } from '../draft/creationItem'
import { CURRENCY, plainWords, UNIT } from './priceWords'

/** Tells which items a price in the merchant's words belongs to. */
export interface StatedPrice {
  /** As they stand in the text, with what separates them from the next. */
  words: string
  items: CreationItem[]
  /** Nothing is named, so it holds for every item. */
  isForAll: boolean
}

const anyOf = (...words: string[]) => new RegExp(words.join('|'), 'gu')

/** Several at once, a set or a reduction: what one item costs alone stays as it is. */
const offers = anyOf(
  String.raw`[\d%٪+＋]|\b(?:any|both|pair|two|three|four|second|half|set|combo|with|add|extra|off|save|buy)\b`,
  '[兩两二三四五六][碗份件個个杯客款隻只位人]|第二|任[選选揀]|套餐|[加配連连減减折滿满]|半[價价]|[買买]一送一',
  'أي |اثن|ثلاث|الثاني|نصف|وجبة|مع |خصم|وفر',
)
/** Around an amount, they name no item. */
const saysNothing = anyOf(
  String.raw`\b(?:now|only|just|new|special|prices?|each|every|all|per|for|at|is|to|the|an?|today|tonight|bowl|cup|plate|piece)\b`,
  '一律|[現现在只要需售特優优惠價价錢钱格新每各均全部碗份件個个杯客半今天日晚]',
  'الآن|فقط|بسعر|السعر|سعر|خاص|اليوم|للكل|لكل|للطبق',
)
const prices = [
  new RegExp(`(?:${CURRENCY})\\s*\\d[\\d.,]*|\\d[\\d.,]*\\s*(?:${CURRENCY}|${UNIT})`, 'gi'),
  // Without its currency only at the end, as there are dates, too.
  /\d[\d.,]*[^\p{L}\d%٪]*$/u,
  /^\P{L}*(?:free|免[費费]|مجان\p{L}*)\P{L}*$/u,
]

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
function readPrice(words: string, items: readonly Named[], names: readonly string[]): StatedPrice {
  let rest = compared(words)
  const found = new Set<string>()
  for (const name of names) {
    if (!name || !rest.includes(name)) continue
    found.add(name)
    rest = rest.replaceAll(name, ' ')
  }
  const price = prices.find((form) => rest.search(form) >= 0)
  const beside = price ? rest.replace(price, ' ') : ''
  if (!price || beside.search(offers) >= 0) return { words, items: [], isForAll: false }
  const those = (isMeant: (names: readonly string[]) => boolean) =>
    items.filter((one) => isMeant(one.names)).map(({ item }) => item)
  if (found.size > 0)
    return { words, items: those((own) => own.some((name) => found.has(name))), isForAll: false }
  // Who sells "Signature beef noodles" calls them "beef noodles".
  const others = beside.replace(saysNothing, ' ').match(/\p{L}+/gu) ?? []
  const isForAll = others.length === 0
  return { words, items: those(([name = '']) => others.every((word) => name.includes(word))), isForAll }
}

/** Up to a mark that separates two prices, which a comma among digits doesn't. */
const parts = /(?:[^\n,，;；、،]|[,،](?=\d))*(?:[\n，;；、]|[,،](?!\d))|[^\n]+$/g

/** The whole text, in pieces of one price each. */
export function statedPrices(text: string, items: readonly CreationItem[]): StatedPrice[] {
  const known = items.map(named)
  const names = known.flatMap((item) => item.names).sort((one, other) => other.length - one.length)
  const pieces: string[] = []
  let begun = ''
  for (const part of text.match(parts) ?? []) {
    begun += part
    const isWhole = part.endsWith('\n') || prices.some((form) => compared(part).search(form) >= 0)
    if (!isWhole) continue
    pieces.push(begun)
    begun = ''
  }
  return [...pieces, begun].filter(Boolean).map((words) => readPrice(words, known, names))
}
