import { listed } from '@/core/text/joined'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem, ItemPrice } from '../draft/creationItem'
import { isItemPriceMissing, itemPriceAmount, priceLine } from '../draft/itemPrices'
import type { DialogueState, OlderPrices } from './dialogueState'
import { priceReader } from './priceLines'
import { mentionsPrice, numbersIn, pricesIn } from './priceWords'

/**
 * What an ad says of prices stands with its dishes or in the merchant's own words. A line that is nothing but dishes and
 * amounts sets these dishes' prices; all else is printed as written. Where something new would stand beside something older
 * about the same dish, the merchant chooses.
 */

type Items = readonly CreationItem[]
type Said = Pick<DialogueState, 'priceDecision' | 'priceText' | 'olderPrices'>

const linesOf = (text: string) =>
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

/** What a dish shows that nobody has decided about, or that shows its own price again. */
function ownPrice({ amount, storeAmount }: ItemPrice): ItemPrice {
  if (amount !== null) return { mode: 'custom', amount, storeAmount }
  return { mode: storeAmount === null ? 'hidden' : 'store', amount, storeAmount }
}

export const withOwnPrice = (item: CreationItem): CreationItem =>
  isItemPriceMissing(item) ? { ...item, price: ownPrice(item.price) } : item

/** It keeps its own price, for when that is shown again. */
function hide({ price }: CreationItem): void {
  if (price.mode === 'store') price.amount = null
  price.mode = 'hidden'
}

const amountsOf = (items: Items) => new Map(items.map((item) => [item.key, itemPriceAmount(item)]))

type Shown = Pick<CreationDraft, 'currency' | 'language'> & { items: Items }

/** A line for each dish that shows a price. */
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

/** The lines of the copy that say a price. Years and times stand in it, too. */
export function pricesInCopy(draft: CreationDraft): string {
  const { dishPrices } = priceReader(draft)
  const lines = linesOf(draft.facts).filter((line) => mentionsPrice(line) || dishPrices(line))
  return lines.join('\n')
}

/** All stands as it is. What the copy says already isn't said twice. */
export function keepPrices({ facts }: CreationDraft, dialogue: Said): void {
  delete dialogue.olderPrices
  const copy = linesOf(facts)
  const words = linesOf(dialogue.priceText).filter((line) => !copy.includes(line))
  dialogue.priceText = words.join('\n')
  dialogue.priceDecision = words.length > 0 ? 'custom' : 'content'
}

export function dropOlderPrices(draft: CreationDraft, dialogue: Said): void {
  const { items = [], words = [] } = dialogue.olderPrices ?? {}
  draft.items.filter(({ key }) => items.includes(key)).forEach(hide)
  const left = linesOf(dialogue.priceText).filter((line) => !words.includes(line))
  dialogue.priceText = left.join('\n')
  keepPrices(draft, dialogue)
}

/** Notes what is older than these dishes' prices and these words, for the merchant to decide about. */
function noteOlder(draft: CreationDraft, dialogue: Said, changed: string[], said: string[]): void {
  const { hasAmount, about } = priceReader(draft)
  const { olderPrices: open } = dialogue
  const renewed = new Set(said.filter(hasAmount).flatMap(about))
  const isOlder = (key: string) => renewed.has(key) || changed.includes(key)
  const items = draft.items
    .filter((item) => itemPriceAmount(item) !== null && !changed.includes(item.key))
    .map(({ key }) => key)
    .filter((key) => renewed.has(key) || open?.items.includes(key))
  const words = linesOf(dialogue.priceText)
    .filter((line) => !said.includes(line) && hasAmount(line))
    .filter((line) => open?.words.includes(line) || about(line).some(isOlder))
  if (items.length + words.length === 0) delete dialogue.olderPrices
  else dialogue.olderPrices = { items, words, changed: [...new Set([...(open?.changed ?? []), ...changed])] }
}

/** Changes prices of dishes. A line of the copy that is nothing but a dish and its old price follows it. */
export function changePrices(draft: CreationDraft, change: () => void): void {
  const before = amountsOf(draft.items)
  change()
  const { dishPrices } = priceReader(draft)
  const follow = (line: string) => {
    const [price, ...others] = dishPrices(line) ?? []
    const [dish] = price?.dishes ?? []
    const amount = dish ? itemPriceAmount(dish) : null
    if (!dish || others.length > 0 || amount === null || before.get(dish.key) !== price?.amount) return line
    return line.replace(/\d[\d.,]*(?=\D*$)/, String(amount))
  }
  draft.facts = draft.facts.split('\n').map(follow).join('\n')
}

/** The prices of a text by dish, and all lines that say anything else. */
function sort(draft: CreationDraft, text: string) {
  const { dishPrices } = priceReader(draft)
  const said = new Map<Items, number[]>()
  const words: string[] = []
  for (const line of linesOf(text)) {
    const prices = dishPrices(line)
    if (!prices) words.push(line)
    for (const { dishes, amount } of prices ?? []) said.set(dishes, [...(said.get(dishes) ?? []), amount])
  }
  const prices = new Map<CreationItem, number>()
  for (const [dishes, amounts] of said) {
    // Dishes of one name have a line each, in their order.
    const latest = amounts.slice(-dishes.length)
    dishes.forEach((dish, place) => prices.set(dish, latest[place] ?? latest[0] ?? 0))
  }
  return { prices, words }
}

export const wordsBesidePrices = (draft: CreationDraft, text: string) => sort(draft, text).words.join('\n')

/** Takes what is said of prices beside all that was said before. */
export function sayPrices(draft: CreationDraft, dialogue: Said, text: string): void {
  for (const item of draft.items) item.price = withOwnPrice(item).price
  const { prices, words } = sort(draft, text)
  const standing = linesOf(dialogue.priceText)
  // What was seen side by side asks nothing, unless the merchant is just being asked about it.
  const { items = [], words: older = [] } = dialogue.olderPrices ?? {}
  const changed = [...prices].filter(
    ([dish, amount]) => itemPriceAmount(dish) !== amount || items.includes(dish.key),
  )
  const said = words.filter((line) => !standing.includes(line) || older.includes(line))
  changePrices(draft, () => {
    for (const [{ price }, amount] of changed)
      if (itemPriceAmount({ price }) !== amount) Object.assign(price, { mode: 'custom', amount })
  })
  dialogue.priceText = [...standing.filter((line) => !said.includes(line)), ...said].join('\n')
  noteOlder(
    draft,
    dialogue,
    changed.map(([{ key }]) => key),
    said,
  )
  if (dialogue.olderPrices) dialogue.priceDecision = 'custom'
  else keepPrices(draft, dialogue)
}

/** The price form shows all that the ad says. What the merchant makes of it is the whole truth. */
export function writePrices(draft: CreationDraft, dialogue: Said, text: string): void {
  const { prices } = sort(draft, text)
  draft.items.filter((dish) => !prices.has(dish)).forEach(hide)
  dialogue.priceText = ''
  sayPrices(draft, dialogue, text)
  keepPrices(draft, dialogue)
}

/** Changes dishes, their prices among them, or takes some out. Words that were about these alone go with them. */
export function changeDishes(draft: CreationDraft, dialogue: Said, change: () => void): void {
  const { dishesIn } = priceReader(draft)
  const before = amountsOf(draft.items)
  const words = linesOf(dialogue.priceText).map((line) => ({ line, dishes: dishesIn(line) }))
  changePrices(draft, change)
  const now = amountsOf(draft.items)
  dialogue.priceText = words
    .filter(({ dishes }) => dishes.length === 0 || dishes.some(({ key }) => now.has(key)))
    .map(({ line }) => line)
    .join('\n')
  const changed = [...now.keys()].filter((key) => now.get(key) !== null && now.get(key) !== before.get(key))
  noteOlder(draft, dialogue, changed, [])
}

/** What is said without an amount: "buy one, get one free". */
export function offersIn(draft: CreationDraft, words: string): string {
  const { hasAmount } = priceReader(draft)
  return linesOf(words)
    .filter((line) => !hasAmount(line))
    .join('\n')
}

/** One answer for all dishes, in place of the words with amounts: what the store asks, their own prices or none. Empty, it is asked again. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: Said,
  decision: '' | 'hidden' | 'store' | 'items',
  offer = '',
): void {
  const { hasAmount, about } = priceReader(draft)
  const words = linesOf(dialogue.priceText)
  const said = [...words, ...linesOf(pricesInCopy(draft))].filter(hasAmount)
  const replaced = new Set(dialogue.priceDecision === 'hidden' ? [] : said.flatMap(about))
  changePrices(draft, () => {
    for (const item of draft.items) {
      if (item.price.mode === 'hidden' && replaced.has(item.key)) item.price = ownPrice(item.price)
      if (decision === 'hidden') hide(item)
      if (decision === 'store') item.price.mode = decision
    }
  })
  dialogue.priceText = decision === 'hidden' ? offer : decision && offersIn(draft, dialogue.priceText)
  keepPrices(draft, dialogue)
  if (decision !== 'items') dialogue.priceDecision = decision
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
