import { plainCopy } from '@/core/records'
import type { DialogueState } from '../dialogue/dialogueState'
import { linesOf } from '../dialogue/textLines'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem, ItemPrice } from '../draft/creationItem'
import { isItemPriceMissing, itemPriceAmount } from '../draft/itemPrices'
import { typedDish } from './pastedItems'
import { priceReader } from './priceLines'
import { offersIn, shownFirst } from './priceTexts'
import { gistOf, withoutFigures } from './priceWords'

/**
 * What an ad says of prices stands with its dishes or in the merchant's own words. A line that is nothing but dishes and
 * amounts sets these dishes' prices; all else is printed as written. Where new words say what a dish costs that shows its own
 * price, the merchant chooses.
 */

type Items = readonly CreationItem[]
type Said = Pick<DialogueState, 'priceDecision' | 'priceText' | 'pricedTwice' | 'gaveWay' | 'priceDraft'>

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

/** The merchant's words say its price now. */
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
export function keepAll({ facts }: CreationDraft, dialogue: Said): void {
  delete dialogue.pricedTwice
  const copy = linesOf(facts)
  const words = linesOf(dialogue.priceText).filter((line) => !copy.includes(line))
  dialogue.priceText = words.join('\n')
  dialogue.priceDecision = words.length > 0 ? 'custom' : 'content'
}

/** Of words and prices of dishes that say the same twice, the latest stand. */
export function keepLatest(draft: CreationDraft, dialogue: Said): void {
  const { dishes = [], latest } = dialogue.pricedTwice ?? {}
  const { pricedIn } = priceReader(draft)
  if (latest === 'words')
    for (const dish of draft.items.filter(({ key }) => dishes.includes(key))) giveWay(dialogue, dish)
  else {
    const isOther = (line: string) => !dishes.some((key) => pricedIn(line).has(key))
    dialogue.priceText = linesOf(dialogue.priceText).filter(isOther).join('\n')
    showAgain(draft, dialogue)
  }
  keepAll(draft, dialogue)
}

/** What the ad would say of prices with each answer. */
export function priceChoices(draft: CreationDraft, dialogue: Said) {
  const after = (choose: typeof keepAll) => {
    // The words in question are to be seen, also where the copy says the same.
    const [next, said] = plainCopy([{ ...draft, facts: '' }, dialogue] as const)
    choose(next, said)
    return shownFirst(next, said.priceText, dialogue.pricedTwice?.dishes ?? [])
  }
  return { latest: after(keepLatest), both: after(keepAll) }
}

/** Where words say the price of a dish that shows its own, the merchant is asked. */
function askAbout(draft: CreationDraft, dialogue: Said, twice: Said['pricedTwice']): void {
  const shown = amountsOf(draft.items)
  const priced = priceReader(draft).pricedIn(...linesOf(dialogue.priceText))
  const dishes = twice?.dishes.filter((key) => shown.has(key) && priced.has(key)) ?? []
  if (twice && dishes.length > 0) dialogue.pricedTwice = { ...twice, dishes }
  else delete dialogue.pricedTwice
}

/** The parts of a list, also where it stands in one line. A comma may part thousands. */
const PARTS = /(?:[^\n,，、;；،]|[,،](?=\d{3}(?!\d)))+/g
const partsOf = (text = '') => linesOf((text.match(PARTS) ?? []).join('\n'))

/** Dishes that gave way to words show their prices again once these say none, and the copy says none of theirs. */
function showAgain(draft: CreationDraft, dialogue: Said): void {
  const { gaveWay = [], priceText } = dialogue
  const { pricedIn, dishesIn } = priceReader(draft)
  const copy = linesOf(draft.facts).filter((line) => dishesIn(line).length > 0)
  const priced = pricedIn(...linesOf(priceText), ...copy)
  const back = draft.items.filter(({ key }) => gaveWay.includes(key) && !priced.has(key))
  for (const dish of back) dish.price = ownPrice(dish.price)
  const shown = amountsOf(draft.items)
  dialogue.gaveWay = gaveWay.filter((key) => !shown.has(key))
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

/**
 * Changes dishes, their prices among them, or takes some out. Words that were about these alone go with them. `said` are the
 * dishes whose prices were named, be it the same ones again.
 */
export function changeDishes(
  draft: CreationDraft,
  dialogue: Said,
  change: () => void,
  said: readonly CreationItem[] = [],
): void {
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
  const { dishes: open = [], latest = 'dishes' } = dialogue.pricedTwice ?? {}
  const news = [...changed, ...said.map(({ key }) => key)].filter(
    (key) => open.includes(key) || !before.has(key),
  )
  const dishes = [...new Set([...open, ...news])]
  askAbout(draft, dialogue, { dishes, latest: news.length > 0 ? 'dishes' : latest })
}

/** The prices of a text by dish, and all lines that say anything else. */
function readPrices(draft: CreationDraft, text: string) {
  const { dishPrices } = priceReader(draft)
  const said = new Map<Items, number[]>()
  const words: string[] = []
  const lines = linesOf(text)
  for (const line of lines) {
    const prices = dishPrices(line, lines.length === 1)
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

export const wordsBesidePrices = (draft: CreationDraft, text: string) =>
  readPrices(draft, text).words.join('\n')

const setPrice = ({ price }: CreationItem, amount: number) =>
  itemPriceAmount({ price }) !== amount && Object.assign(price, { mode: 'custom', amount })

/**
 * Of dishes that were typed and not picked, a new price takes the old one's place in a text. Null where a line says anything
 * else, or where it may mean one of two.
 */
function renewed(text: string, line: string, currency: string): string | null {
  const standing = partsOf(text).map((part) => typedDish(part, currency))
  const isClear = (dish: string | null) => dish && standing.filter((one) => one === dish).length === 1
  const now = new Map(partsOf(line).map((part) => [typedDish(part, currency), part]))
  if (![...now.keys()].every(isClear)) return null
  return text.replace(PARTS, (part) =>
    part.replace(part.trim(), (old) => now.get(typedDish(part, currency)) ?? old),
  )
}

/** Dishes by their names with their prices, and nothing else. */
export function isPriceList(draft: CreationDraft, { priceText }: Said, text: string): boolean {
  const { words } = readPrices(draft, text)
  const isNamed = words.length > 0 || priceReader(draft).dishesIn(text).length > 0
  const isKnown = (line: string) =>
    [priceText, draft.facts].some((known) => renewed(known, line, draft.currency) !== null)
  return isNamed && words.every(isKnown)
}

/** Dishes that were picked meanwhile show what was said of them before, or their own prices, unless words stand for all. */
function settleDishes(draft: CreationDraft, dialogue: Said): void {
  const { prices, words } = readPrices(draft, dialogue.priceText)
  dialogue.priceText = words.join('\n')
  changePrices(draft, () => prices.forEach((amount, dish) => setPrice(dish, amount)))
  const { pricedIn } = priceReader(draft)
  const replaced = pricedIn(
    ...words.filter((line) => dialogue.gaveWay?.some((key) => pricedIn(line).has(key))),
  )
  for (const dish of draft.items.filter(isItemPriceMissing)) {
    dish.price = ownPrice(dish.price)
    if (replaced.has(dish.key)) giveWay(dialogue, dish)
  }
}

/** Takes all that is to stand of the merchant's words. */
export function takeWords(draft: CreationDraft, dialogue: Said, text: string): void {
  const { dishes: open = [], latest = 'words' } = dialogue.pricedTwice ?? {}
  const { pricedIn } = priceReader(draft)
  const before = linesOf(dialogue.priceText)
  // Another figure in words that were settled is nothing to ask about.
  const isSettled = (line: string) => !open.some((key) => pricedIn(line).has(key))
  const known = before.filter(isSettled).map(withoutFigures)
  const isNew = (line: string) => !known.includes(withoutFigures(line))
  settleDishes(draft, dialogue)
  const { prices, words } = readPrices(draft, text)
  changePrices(draft, () => prices.forEach((amount, dish) => setPrice(dish, amount)))
  const others = words.filter((line) => {
    const copy = linesOf(draft.facts).includes(line) ? null : renewed(draft.facts, line, draft.currency)
    draft.facts = copy ?? draft.facts
    return copy === null
  })
  dialogue.priceText = others.join('\n')
  showAgain(draft, dialogue)
  delete dialogue.priceDraft
  // What is said in one breath is meant to stand together.
  const told = [...prices.keys()].map(({ key }) => key)
  const dishes = [...pricedIn(...others.filter(isNew))].filter((key) => !told.includes(key))
  const hasNews = pricedIn(...others.filter((line) => !before.includes(line))).size > 0
  askAbout(draft, dialogue, { dishes, latest: hasNews ? 'words' : latest })
  decide(draft, dialogue)
}

/** Unless the merchant is being asked, all stands as it is. */
function decide(draft: CreationDraft, dialogue: Said): void {
  if (dialogue.pricedTwice) dialogue.priceDecision = 'custom'
  else keepAll(draft, dialogue)
}

/** Takes new prices of dishes, and leaves all else as it stands. */
export function sayPrices(draft: CreationDraft, dialogue: Said, text: string): void {
  settleDishes(draft, dialogue)
  const { prices, words } = readPrices(draft, text)
  let { priceText } = dialogue
  for (const line of words) priceText = renewed(priceText, line, draft.currency) ?? `${priceText}\n${line}`
  if (words.length > 0) takeWords(draft, dialogue, priceText)
  const change = () => prices.forEach((amount, dish) => setPrice(dish, amount))
  changeDishes(draft, dialogue, change, [...prices.keys()])
  decide(draft, dialogue)
}

/** What is answered is all that is to stand. Only a list of prices that repeats nothing is no more than what changes. */
export function answerPrices(draft: CreationDraft, dialogue: Said, text: string): void {
  const parts = partsOf(dialogue.priceText).map(gistOf)
  const isRepeated = partsOf(text).some((part) => parts.includes(gistOf(part)))
  const isChange = text && !isRepeated && isPriceList(draft, dialogue, text)
  return isChange ? sayPrices(draft, dialogue, text) : takeWords(draft, dialogue, text)
}

/** The price form shows all that the ad says. What the merchant makes of it is the whole truth. */
export function writePrices(draft: CreationDraft, dialogue: Said, text: string): void {
  const { prices, words } = readPrices(draft, text)
  const priced = priceReader(draft).pricedIn(...words)
  delete dialogue.gaveWay
  for (const dish of draft.items.filter((one) => !prices.has(one)))
    if (priced.has(dish.key)) giveWay(dialogue, dish)
    else hide(dish)
  dialogue.priceText = ''
  sayPrices(draft, dialogue, text)
  keepAll(draft, dialogue)
}

/** One answer for all dishes, in place of the words with amounts: what the store asks, their own prices or none. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: Said,
  decision: 'hidden' | 'store' | 'items',
  offer = '',
): void {
  const areAllBack = dialogue.priceDecision === 'hidden' || amountsOf(draft.items).size === 0
  const isBack = ({ key, price }: CreationItem) =>
    price.mode === 'hidden' && (areAllBack || dialogue.gaveWay?.includes(key))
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
  keepAll(draft, dialogue)
  if (decision !== 'items') dialogue.priceDecision = decision
}
