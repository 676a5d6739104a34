import type { DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { readPrice } from '@/creation/engine/dialogue/pastedItems'
import { mentionsPrice } from '@/creation/engine/dialogue/priceWords'
import { statedPrices, withAmount, type StatedPrice } from '@/creation/engine/dialogue/statedPrices'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { CreationItem } from '@/creation/engine/draft/creationItem'
import { isItemPriceMissing, itemPriceAmount } from '@/creation/engine/draft/itemPrices'
import { shownPrice } from '@/creation/engine/request/sharedFields'
import { isSame } from '@/creation/engine/session/catchUp'

/** An ad's prices stand with its items, in its copy and in what was said of prices. Each item has one, the latest. */

type Priced = Pick<DialogueState, 'priceDecision' | 'priceText'>

const bare = (words: string) => words.replace(/[\s,，;；、،]+$/, '').trim()
const textOf = (prices: readonly StatedPrice[]) => bare(prices.map(({ words }) => words).join(''))
const isSaidIn = (prices: readonly StatedPrice[], { words }: StatedPrice) =>
  prices.some((price) => bare(price.words) === bare(words))
const itemsOf = (prices: readonly StatedPrice[]) => prices.flatMap(({ items }) => items)

function replaces(now: StatedPrice, old: StatedPrice): boolean {
  const isSameSubject = now.isOffer === old.isOffer && now.subject === old.subject
  if (now.isOffer || old.isOffer) return isSameSubject
  if (now.items.length === 0 || old.items.length === 0) return now.isForAll || isSameSubject
  return now.items.some((item) => old.items.includes(item))
}

/** What cost as much as another item that has a new price now still does. */
function keepPrice({ price }: CreationItem, old: StatedPrice, currency: string): void {
  Object.assign(price, { mode: 'unknown' }, readPrice(old.price, currency))
}

/** The words of the copy with the price that is said now, or that its items show. */
function corrected(old: StatedPrice, said: readonly StatedPrice[]): string {
  const { words, items, isOffer, price, subject } = old
  const newer = said.filter((now) => replaces(now, old))
  const now = newer.find((one) => one.subject === subject) ?? newer.at(-1)
  if (now) {
    const isForThese = now.isForAll || items.every((item) => now.items.includes(item))
    const [amount] = now.price.match(/\d[\d.,]*/) ?? []
    if (isForThese && amount && /\d/.test(price)) return withAmount(old, amount)
    return bare(now.words) + words.slice(bare(words).length)
  }
  const amounts = new Set(items.map(itemPriceAmount))
  if (isOffer || amounts.size === 0 || amounts.has(null)) return words
  const [amount] = amounts
  return amounts.size === 1 && amount && /\d/.test(price) ? withAmount(old, String(amount)) : ''
}

function correctCopy(draft: CreationDraft, said: readonly StatedPrice[]): void {
  const copy = statedPrices(draft.facts, draft.items)
  const texts = copy.map((old) => {
    // Years and telephone numbers stand in a copy, too.
    const isPrice = old.isOffer || !old.subject || mentionsPrice(old.words)
    return isPrice ? corrected(old, said) : old.words
  })
  if (texts.some((text, place) => text !== copy[place]?.words)) draft.facts = bare(texts.join(''))
}

/** What the ad shows of prices. Those that the merchant's words state take the place of older ones. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: DialogueState,
  { priceDecision, priceText }: Priced,
  words = priceText,
): void {
  const { items, facts, currency } = draft
  const before = statedPrices(dialogue.priceText, items)
  const said = statedPrices(words, items)
  Object.assign(dialogue, { priceDecision, priceText })
  if (priceDecision === 'hidden' || priceDecision === 'store') {
    for (const { price } of items) price.mode = priceDecision
    if (priceDecision === 'store') correctCopy(draft, [])
    return
  }
  const isReplaced = (old: StatedPrice) => said.some((now) => replaces(now, old))
  const { priceDraft } = dialogue
  const isCorrection = priceDraft?.isCorrection && priceDraft.text.trim() === priceText
  // Who repeats what stood there has written all of it anew, too.
  const isWhole = priceDecision !== 'custom' || isCorrection || before.some((old) => isSaidIn(said, old))
  const standing = isWhole ? [] : before.filter((old) => !isReplaced(old))
  const copy = statedPrices(facts, items)
  const current = itemsOf([...standing, ...said])
  const inCopy = itemsOf(copy.filter((old) => !isReplaced(old)))
  for (const item of items) {
    const old = [...before, ...copy].find((price) => price.items.includes(item))
    if (current.includes(item)) item.price.mode = 'hidden'
    else if (old && item.price.mode === 'hidden' && !inCopy.includes(item)) keepPrice(item, old, currency)
    else if (priceDecision === 'custom' && isItemPriceMissing(item)) item.price.mode = 'hidden'
  }
  if (words !== facts) correctCopy(draft, said)
  if (priceDecision !== 'custom') return
  const nowInCopy = statedPrices(draft.facts, items)
  const own = said.filter((price) => !isSaidIn(nowInCopy, price))
  dialogue.priceText = [textOf(standing), textOf(own)].filter(Boolean).join('\n')
  if (!dialogue.priceText) dialogue.priceDecision = 'content'
}

/** Where an item has got another price since, or is gone, the one in the merchant's words goes. */
export function dropOldPrices(
  draft: CreationDraft,
  dialogue: DialogueState,
  before: readonly CreationItem[],
): void {
  const isThere = ({ key }: CreationItem) => draft.items.some((now) => now.key === key)
  const isUnchanged = (item: CreationItem) =>
    draft.items.some((now) => now.key === item.key && isSame(shownPrice(now), shownPrice(item)))
  const stated = statedPrices(dialogue.priceText, before)
  const current = stated.filter(({ items, isForAll }) => {
    const priced = isForAll ? items.filter(isThere) : items
    return items.length === 0 || (priced.length > 0 && priced.every(isUnchanged))
  })
  dialogue.priceText = textOf(current)
  for (const old of stated.filter((price) => !current.includes(price))) {
    const others = old.items.filter(isUnchanged).map(({ key }) => key)
    for (const item of draft.items)
      if (others.includes(item.key) && item.price.mode === 'hidden') keepPrice(item, old, draft.currency)
  }
  correctCopy(draft, [])
}
