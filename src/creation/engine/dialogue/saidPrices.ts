import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem, ItemPrice } from '../draft/creationItem'
import { isItemPriceMissing, itemPriceAmount } from '../draft/itemPrices'
import type { DialogueState } from './dialogueState'
import { priceReader } from './priceLines'
import { typedDish } from './pastedItems'
import { offersIn, olderPrices, pricesInCopy } from './priceTexts'
import { discountsIn, mentionsPrice, numbersIn, withoutPrices } from './priceWords'
import { linesOf, otherLines } from './textLines'

/**
 * What an ad says of prices stands with its dishes or in the merchant's own words. A line that is nothing but dishes and
 * amounts sets these dishes' prices; all else is printed as written. Where something new would stand beside something older
 * about the same dish, the merchant chooses.
 */

type Items = readonly CreationItem[]
type Said = Pick<DialogueState, 'priceDecision' | 'priceText' | 'newPrices' | 'gaveWay' | 'priceDraft'>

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

/** Words say its price now. */
function giveWay(dialogue: Said, dish: CreationItem): void {
  hide(dish)
  dialogue.gaveWay = [...(dialogue.gaveWay ?? []), dish.key]
}

/** What the dishes show that show a price. */
const amountsOf = (items: Items) =>
  new Map(
    items.flatMap((item) => {
      const amount = itemPriceAmount(item)
      return amount === null ? [] : [[item.key, amount] as const]
    }),
  )

/** All stands as it is. What the copy says already isn't said twice. */
export function keepPrices({ facts }: CreationDraft, dialogue: Said): void {
  delete dialogue.newPrices
  const copy = linesOf(facts)
  const words = linesOf(dialogue.priceText).filter((line) => !copy.includes(line))
  dialogue.priceText = words.join('\n')
  dialogue.priceDecision = words.length > 0 ? 'custom' : 'content'
}

export function dropOlderPrices(draft: CreationDraft, dialogue: Said): void {
  const { dishes, words } = olderPrices(draft, dialogue)
  draft.items.filter(({ key }) => dishes.includes(key)).forEach((dish) => giveWay(dialogue, dish))
  const left = linesOf(dialogue.priceText).filter((line) => !words.includes(line))
  dialogue.priceText = left.join('\n')
  keepPrices(draft, dialogue)
}

/** Notes what is new, as long as anything older stands beside it. */
function note(draft: CreationDraft, dialogue: Said, changed: string[]): void {
  const newPrices = [...(dialogue.newPrices ?? []), changed]
  const { dishes, words } = olderPrices(draft, { priceText: dialogue.priceText, newPrices })
  if (dishes.length + words.length > 0) dialogue.newPrices = newPrices
  else delete dialogue.newPrices
}

/** Changes prices of dishes. A line of the copy that is nothing but a dish and its old price follows it, all others stay. */
export function changePrices(draft: CreationDraft, change: () => void): void {
  const before = amountsOf(draft.items)
  change()
  const { dishPrices, withAmount } = priceReader(draft)
  const follow = (line: string) => {
    const [price, ...others] = dishPrices(line, true) ?? []
    const [dish] = price?.dishes ?? []
    const amount = dish ? itemPriceAmount(dish) : null
    const isOld = dish && before.get(dish.key) === price?.amount && amount !== price?.amount
    return isOld && amount !== null && others.length === 0 ? withAmount(line, amount) : line
  }
  draft.facts = draft.facts.split('\n').map(follow).join('\n')
}

/** Changes dishes, their prices among them, or takes some out. Words that were about these alone go with them. */
export function changeDishes(draft: CreationDraft, dialogue: Said, change: () => void): void {
  const { dishesIn } = priceReader(draft)
  const before = amountsOf(draft.items)
  const words = linesOf(dialogue.priceText).map((line) => ({ line, dishes: dishesIn(line) }))
  changePrices(draft, change)
  const isThere = ({ key }: CreationItem) => draft.items.some((item) => item.key === key)
  const left = words.filter(({ dishes }) => dishes.length === 0 || dishes.some(isThere))
  dialogue.priceText = left.map(({ line }) => line).join('\n')
  const now = amountsOf(draft.items)
  dialogue.gaveWay = dialogue.gaveWay?.filter((key) => !now.has(key))
  const changed = [...now.keys()].filter((key) => now.get(key) !== before.get(key))
  // The price form was filled in with what the ad said before.
  if (changed.length > 0 || now.size < before.size) delete dialogue.priceDraft
  note(draft, dialogue, changed)
}

/** The prices of a text by dish, and all lines that say anything else. */
function sort(draft: CreationDraft, text: string, mayBeBare = true) {
  const { dishPrices } = priceReader(draft)
  const said = new Map<Items, number[]>()
  const words: string[] = []
  const lines = linesOf(text)
  for (const line of lines) {
    const prices = dishPrices(line, mayBeBare && lines.length === 1)
    if (!prices) words.push(line)
    for (const { dishes, amount } of prices ?? []) said.set(dishes, [...(said.get(dishes) ?? []), amount])
  }
  const prices = new Map<CreationItem, number>()
  for (const [dishes, amounts] of said) {
    // Dishes of one name have a line each, in their order.
    const shown = dishes.filter(({ price }) => price.mode !== 'hidden')
    const meant = shown.length > 0 ? shown : dishes
    const latest = amounts.slice(-meant.length)
    meant.forEach((dish, place) => prices.set(dish, latest[place] ?? latest[0] ?? 0))
  }
  return { prices, words }
}

export const wordsBesidePrices = (draft: CreationDraft, text: string) => sort(draft, text).words.join('\n')

const setPrice = ({ price }: CreationItem, amount: number) =>
  itemPriceAmount({ price }) !== amount && Object.assign(price, { mode: 'custom', amount })

/** Dishes that were picked meanwhile show what was said of them before, or their own prices, unless words stand for all. */
function settleDishes(draft: CreationDraft, dialogue: Said): void {
  const { prices, words } = sort(draft, dialogue.priceText, draft.items.every(isItemPriceMissing))
  const { pricedIn } = priceReader(draft)
  const hidden = draft.items.filter(({ price }) => price.mode === 'hidden')
  const replaced = pricedIn(...words.filter((line) => hidden.some(({ key }) => pricedIn(line).has(key))))
  dialogue.priceText = words.join('\n')
  changeDishes(draft, dialogue, () => {
    for (const item of draft.items.filter(isItemPriceMissing)) {
      item.price = ownPrice(item.price)
      if (replaced.has(item.key)) giveWay(dialogue, item)
    }
    for (const [dish, amount] of prices) setPrice(dish, amount)
  })
}

/** The parts of a list, also where it stands in one line. A comma may part thousands. */
const PARTS = /(?:[^\n,，、;；،]|[,،](?=\d{3}(?!\d)))+/g
const partsOf = (text: string) => linesOf((text.match(PARTS) ?? []).join('\n'))

/**
 * Of dishes that were typed and not picked, a new price takes the old one's place where that stands. Null where a line says
 * anything else, or where it may mean one of two.
 */
function renewed({ facts, currency }: CreationDraft, { priceText }: Said, line: string) {
  const standing = [priceText, facts].flatMap(partsOf).map((part) => typedDish(part, currency))
  const isClear = (dish: string | null) => dish && standing.filter((one) => one === dish).length === 1
  const now = new Map(partsOf(line).map((part) => [typedDish(part, currency), part]))
  if (linesOf(facts).includes(line) || ![...now.keys()].every(isClear)) return null
  const renew = (text: string) =>
    text.replace(PARTS, (part) =>
      part.replace(part.trim(), (old) => now.get(typedDish(part, currency)) ?? old),
    )
  return { priceText: renew(priceText), facts: renew(facts) }
}

/** Dishes by their names with their prices, and nothing else. */
export function isPriceList(draft: CreationDraft, dialogue: Said, text: string): boolean {
  const { words } = sort(draft, text)
  const isNamed = words.length > 0 || priceReader(draft).dishesIn(text).length > 0
  return isNamed && words.every((line) => renewed(draft, dialogue, line))
}

/** Takes new prices of dishes and new words, together with words that have only changed. */
function takeNews(
  draft: CreationDraft,
  dialogue: Said,
  prices: ReadonlyMap<CreationItem, number>,
  words: readonly string[],
  renewals: readonly string[],
): void {
  const disputed = olderPrices(draft, dialogue).dishes
  const isNew = ([dish, amount]: [CreationItem, number]) =>
    itemPriceAmount(dish) !== amount || disputed.includes(dish.key)
  const changed = words.some(priceReader(draft).hasAmount) ? [...prices] : [...prices].filter(isNew)
  changePrices(draft, () => changed.forEach(([dish, amount]) => setPrice(dish, amount)))
  dialogue.priceText = [...linesOf(dialogue.priceText), ...words].join('\n')
  delete dialogue.priceDraft
  // Where the merchant is being asked about prices, those that have changed are the newest, too.
  const again = dialogue.newPrices ? renewals : []
  note(draft, dialogue, [...changed.map(([{ key }]) => key), ...words, ...again])
  if (dialogue.newPrices) dialogue.priceDecision = 'custom'
  else keepPrices(draft, dialogue)
}

/** Takes what is said of prices beside all that was said before. What is said again as it stands changes nothing. */
export function sayPrices(draft: CreationDraft, dialogue: Said, text: string): void {
  const news = otherLines(text, dialogue.priceText)
  settleDishes(draft, dialogue)
  const { prices, words: lines } = sort(draft, news)
  const before = dialogue.priceText
  const words = lines.filter((line) => {
    const texts = renewed(draft, dialogue, line)
    if (texts) [dialogue.priceText, draft.facts] = [texts.priceText, texts.facts]
    return !texts
  })
  takeNews(draft, dialogue, prices, words, linesOf(otherLines(dialogue.priceText, before)))
}

const plainPart = (part: string) => part.toLowerCase().replace(/\s/g, '')

/**
 * Takes all that is to stand of the merchant's words, as they answer or as the service gives it back. Only a list of prices that
 * repeats nothing is no more than what changes.
 */
export function replacePrices(draft: CreationDraft, dialogue: Said, text: string): void {
  const parts = partsOf(dialogue.priceText).map(plainPart)
  const isRepeated = partsOf(text).some((part) => parts.includes(plainPart(part)))
  if (text && !isRepeated && isPriceList(draft, dialogue, text)) return sayPrices(draft, dialogue, text)

  const told = linesOf(text)
  const news = linesOf(otherLines(text, dialogue.priceText))
  const { prices, words } = sort(draft, news.join('\n'))
  const standing = { ...dialogue }
  dialogue.priceText = told.filter((line) => !news.includes(line)).join('\n')
  const added = words.filter((line) => {
    const texts = renewed(draft, standing, line)
    if (!texts) return true
    // The old price may have come back beside it.
    const beside = renewed(draft, dialogue, line)
    dialogue.priceText = beside?.priceText ?? [...linesOf(dialogue.priceText), line].join('\n')
    draft.facts = texts.facts
    return false
  })
  const renewals = linesOf(otherLines(dialogue.priceText, standing.priceText))
  if (dialogue.priceDecision === 'hidden' && news.length === 0) return

  const isBack = showAgain(draft, standing, text)
  if (dialogue.newPrices) dialogue.newPrices = [...dialogue.newPrices, renewals]
  settleDishes(draft, dialogue)
  // Whether they may stand beside the words that are left, the merchant is asked.
  if (isBack) dialogue.newPrices ??= []
  takeNews(draft, dialogue, prices, added, isBack ? linesOf(dialogue.priceText) : renewals)
  const left = linesOf(dialogue.priceText)
  const changed = left.filter((line) => !told.includes(line))
  dialogue.priceText = [...changed, ...told.filter((line) => left.includes(line))].join('\n')
}

/** Dishes whose prices gave way show them again once a price in the words is gone. True where any does. */
function showAgain(
  { items, currency }: CreationDraft,
  { gaveWay = [], priceText }: Said,
  text: string,
): boolean {
  const { dishesIn, hasAmount, pricedIn } = priceReader({ items, currency })
  const pricesOf = (words: string) =>
    partsOf(words)
      .filter(hasAmount)
      // A date that stays is no price that does.
      .map((part) =>
        [withoutPrices(part), numbersIn(part).length, ...dishesIn(part).map(({ key }) => key)].join(' '),
      )
  const told = pricesOf(text)
  if (pricesOf(priceText).every((price) => told.includes(price))) return false
  // "20% off until January 5" names no price.
  const isPrice = (part: string) => mentionsPrice(part) || discountsIn(part).size === 0
  const priced = pricedIn(...partsOf(text).filter((part) => dishesIn(part).length > 0 && isPrice(part)))
  const back = items.filter(({ key }) => gaveWay.includes(key) && !priced.has(key))
  for (const item of back) item.price = ownPrice(item.price)
  return back.length > 0
}

/** The price form shows all that the ad says. What the merchant makes of it is the whole truth. */
export function writePrices(draft: CreationDraft, dialogue: Said, text: string): void {
  const { prices, words } = sort(draft, text)
  const named = priceReader(draft).dishesIn(words.join('\n'))
  delete dialogue.gaveWay
  for (const dish of draft.items.filter((one) => !prices.has(one)))
    if (dish.price.mode !== 'hidden' && named.includes(dish)) giveWay(dialogue, dish)
    else hide(dish)
  dialogue.priceText = ''
  sayPrices(draft, dialogue, text)
  keepPrices(draft, dialogue)
}

/** One answer for all dishes, in place of the words with amounts: what the store asks, their own prices or none. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: Said,
  decision: 'hidden' | 'store' | 'items',
  offer = '',
): void {
  const { pricedIn } = priceReader(draft)
  const replaced = pricedIn(...linesOf(dialogue.priceText), ...linesOf(pricesInCopy(draft)))
  const areAllBack = dialogue.priceDecision === 'hidden' || amountsOf(draft.items).size === 0
  const isBack = ({ key, price }: CreationItem) =>
    price.mode === 'hidden' && (areAllBack || replaced.has(key))
  changePrices(draft, () => {
    for (const item of draft.items) {
      if (isBack(item)) item.price = ownPrice(item.price)
      if (decision === 'hidden') hide(item)
      if (decision === 'store') item.price.mode = decision
    }
  })
  dialogue.priceText = decision === 'hidden' ? offer : offersIn(draft, dialogue.priceText)
  delete dialogue.priceDraft
  delete dialogue.gaveWay
  keepPrices(draft, dialogue)
  if (decision !== 'items') dialogue.priceDecision = decision
}
