import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem, ItemPrice } from '../draft/creationItem'
import { isItemPriceMissing, itemPriceAmount } from '../draft/itemPrices'
import type { DialogueState } from './dialogueState'
import { priceReader } from './priceLines'
import { linesOf, offersIn, pricesInCopy } from './priceTexts'

/**
 * What an ad says of prices stands with its dishes or in the merchant's own words. A line that is nothing but dishes and
 * amounts sets these dishes' prices; all else is printed as written. Where something new would stand beside something older
 * about the same dish, the merchant chooses.
 */

type Items = readonly CreationItem[]
type Said = Pick<DialogueState, 'priceDecision' | 'priceText' | 'olderPrices'>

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
function noteOlder(
  draft: CreationDraft,
  dialogue: Said,
  changed: string[],
  said: string[] = [],
  told = changed,
): void {
  const { hasAmount, about } = priceReader(draft)
  const { olderPrices: open } = dialogue
  const renewed = new Set(said.filter(hasAmount).flatMap(about))
  const isOlder = (key: string) => renewed.has(key) || changed.includes(key)
  const items = draft.items
    .filter((item) => itemPriceAmount(item) !== null && !told.includes(item.key))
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
    return line.replace(/\d+(?:[.,]\d+)*(?=\D*$)/, String(amount))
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
  const keys = (dishes: Iterable<CreationItem>) => [...dishes].map(({ key }) => key)
  noteOlder(draft, dialogue, keys(changed.map(([dish]) => dish)), said, keys(prices.keys()))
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
  noteOlder(draft, dialogue, changed)
}

/** One answer for all dishes, in place of the words with amounts: what the store asks, their own prices or none. Empty, it is asked again. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: Said,
  decision: '' | 'hidden' | 'store' | 'items',
  offer = '',
): void {
  const { hasAmount, about } = priceReader(draft)
  const words = [...linesOf(dialogue.priceText), ...linesOf(pricesInCopy(draft))].filter(hasAmount)
  const replaced = new Set(words.flatMap(about))
  const isBack = ({ key, price }: CreationItem) =>
    price.mode === 'hidden' &&
    (dialogue.priceDecision === 'hidden' ? decision === 'items' : replaced.has(key))
  changePrices(draft, () => {
    for (const item of draft.items) {
      if (isBack(item)) item.price = ownPrice(item.price)
      if (decision === 'hidden') hide(item)
      if (decision === 'store') item.price.mode = decision
    }
  })
  dialogue.priceText = decision === 'hidden' ? offer : decision && offersIn(draft, dialogue.priceText)
  keepPrices(draft, dialogue)
  if (decision !== 'items') dialogue.priceDecision = decision
}
