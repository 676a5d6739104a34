import type { DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { readPrice } from '@/creation/engine/dialogue/pastedItems'
import { mentionsPrice } from '@/creation/engine/dialogue/priceWords'
import { statedPrices, withPrice, type StatedPrice } from '@/creation/engine/dialogue/statedPrices'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { CreationItem } from '@/creation/engine/draft/creationItem'
import { isItemPriceMissing, itemPriceAmount } from '@/creation/engine/draft/itemPrices'
import { shownPrice } from '@/creation/engine/request/sharedFields'
import { isSame } from '@/creation/engine/session/catchUp'

/** An ad's prices stand with its items, in its copy and in what was said of prices. Each item has one, the latest. */

type Priced = Pick<DialogueState, 'priceDecision' | 'priceText'>

const bare = (words: string) => words.replace(/^\s*(?:and|&)\s|[\s,，;；、،]+$/gi, '').trim()
const textOf = (prices: readonly StatedPrice[]) => bare(prices.map(({ words }) => words).join(''))

/** What words that are gone said of an item still holds for it. */
function keepPrice({ key, price }: CreationItem, gone: readonly StatedPrice[], currency: string): void {
  const about = gone.filter(({ items }) => items.some((item) => item.key === key))
  const [amount, ...others] = new Set(about.map((old) => readPrice(old.price, currency)?.amount))
  if (about.length === 0) return
  // Small and large have two prices, of which the item can show none.
  Object.assign(
    price,
    others.length || amount === undefined ? { mode: 'unknown' } : { mode: 'custom', amount },
  )
}

function isAboutSame(now: StatedPrice, old: StatedPrice): boolean {
  if (now.isOffer || old.isOffer) return now.isOffer === old.isOffer && now.subject === old.subject
  if (now.isForAll) return true
  if (now.items.length === 0 || old.items.length === 0) return now.subject === old.subject
  return now.items.some((item) => old.items.includes(item))
}

/** All that `now` says stands in the copy, in whatever order: it isn't said twice. */
function includes(copy: StatedPrice, now: StatedPrice): boolean {
  const words = now.words.match(/[\p{L}\d]+/gu) ?? []
  return (
    now.isForAll === copy.isForAll &&
    isAboutSame(now, copy) &&
    words.every((word) => copy.words.includes(word))
  )
}

/** The words of the copy with the price that is said now, or that its items show. Where that isn't one, they say none. */
function corrected(old: StatedPrice, copy: readonly StatedPrice[], said: readonly StatedPrice[]): string {
  const { words, tail, items, isOffer } = old
  const isExact = (now: StatedPrice, other: StatedPrice) =>
    isAboutSame(now, other) && now.subject === other.subject
  // "Large HK$23" says nothing of the small ones.
  const newer = said.filter((now) => isAboutSame(now, old) && !copy.some((other) => isExact(now, other)))
  const now = said.find((one) => isExact(one, old)) ?? newer.at(-1)
  if (now) {
    const isForThese = now.items.length === 0 || items.every((item) => now.items.includes(item))
    return isForThese ? withPrice(old, now.price) : tail
  }
  const [amount, ...others] = new Set(items.map(itemPriceAmount))
  const hasKinds = copy.some((other) => isAboutSame(other, old) && other.subject !== old.subject)
  if (isOffer || hasKinds || amount === undefined || [amount, ...others].includes(null)) return words
  return others.length === 0 ? withPrice(old, String(amount)) : tail
}

/** Years and telephone numbers stand in a copy, too. */
const isPrice = ({ isForAll, words }: StatedPrice) => !isForAll || mentionsPrice(words)
const pricesInCopy = ({ facts, items }: CreationDraft) => statedPrices(facts, items).filter(isPrice)

function correctCopy(draft: CreationDraft, said: readonly StatedPrice[]): void {
  const copy = statedPrices(draft.facts, draft.items)
  const texts = copy.map((old) => (isPrice(old) ? corrected(old, copy, said) : old.words))
  if (texts.some((text, place) => text !== copy[place]?.words)) draft.facts = bare(texts.join(''))
}

/** What the ad shows of prices. The merchant's latest words stand in place of those before, and of the items' own prices. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: DialogueState,
  { priceDecision, priceText }: Priced,
  words = priceText,
): void {
  const { items, currency } = draft
  const before = [...statedPrices(dialogue.priceText, items), ...pricesInCopy(draft)]
  Object.assign(dialogue, { priceDecision, priceText })
  if (priceDecision === 'hidden' || priceDecision === 'store') {
    for (const { price } of items) price.mode = priceDecision
    if (priceDecision === 'store') correctCopy(draft, [])
    return
  }
  const isCopy = words === draft.facts
  const said = isCopy ? pricesInCopy(draft) : statedPrices(words, items)
  if (!isCopy) correctCopy(draft, said)
  const copy = pricesInCopy(draft)
  const isIn = (prices: readonly StatedPrice[], item: CreationItem) =>
    prices.some((price) => price.items.includes(item))
  for (const item of items) {
    if (isIn(said, item)) item.price.mode = 'hidden'
    else if (item.price.mode === 'hidden' && !isIn(copy, item)) keepPrice(item, before, currency)
    else if (priceDecision === 'custom' && isItemPriceMissing(item)) item.price.mode = 'hidden'
  }
  if (priceDecision === 'custom' && said.every((now) => copy.some((price) => includes(price, now))))
    Object.assign(dialogue, { priceDecision: 'content', priceText: '' })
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
  const dropped = stated.filter((price) => !current.includes(price))
  for (const item of draft.items) {
    const old = before.find(({ key }) => key === item.key)
    if (old && isUnchanged(old) && item.price.mode === 'hidden') keepPrice(item, dropped, draft.currency)
  }
  correctCopy(draft, [])
}
