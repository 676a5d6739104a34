import { hasThreeDecimals } from '@/core/format/money'
import type { DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { readPrice } from '@/creation/engine/dialogue/pastedItems'
import { hasOfferRule, mentionsPrice } from '@/creation/engine/dialogue/priceWords'
import {
  isSameAmount,
  statedPrices,
  withAmount,
  type StatedPrice,
} from '@/creation/engine/dialogue/statedPrices'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { CreationItem } from '@/creation/engine/draft/creationItem'
import { isItemPriceMissing, itemPriceAmount } from '@/creation/engine/draft/itemPrices'
import { shownPrice } from '@/creation/engine/request/sharedFields'
import { isSame } from '@/creation/engine/session/catchUp'

/** An ad's prices stand with its items, in its copy and in what was said of prices. Each item has one, the latest. */

type Priced = Pick<DialogueState, 'priceDecision' | 'priceText'>
type Prices = readonly StatedPrice[]

const isPriced = (prices: Prices, { key }: CreationItem) =>
  prices.some(({ items }) => items.some((item) => item.key === key))

/** Years, times and addresses stand in a copy, too. */
const pricesInCopy = ({ facts, items }: CreationDraft) =>
  statedPrices(facts, items).filter(({ price, isBeside }) => isBeside || mentionsPrice(price))

/** What words that are gone said of an item alone still holds for it; else it has its own price again. */
function keepPrice(item: CreationItem, gone: Prices, currency: string): void {
  const { price } = item
  const said = gone.filter((old) => isPriced([old], item))
  const plain = (words: string) =>
    hasThreeDecimals(currency) ? words : words.replace(/,(?=\d{3}(?!\d))/g, '')
  const [amount, ...others] = new Set(said.map((old) => readPrice(plain(old.price), currency)?.amount))
  // Small and large have two prices, and students one of theirs.
  if (amount !== undefined && others.length === 0 && said.every(({ isPlain }) => isPlain))
    Object.assign(price, { mode: 'custom', amount })
  else if (price.storeAmount !== null) price.mode = 'store'
  else price.mode = price.amount === null ? 'unknown' : 'custom'
}

function isAboutSame(now: StatedPrice, old: StatedPrice): boolean {
  if (now.isOffer !== old.isOffer) return false
  if (now.isForAll && !now.isOffer) return true
  if (now.items.length > 0) return now.items.some((item) => old.items.includes(item))
  return now.subject === (old.items.length > 0 ? old.kind : old.subject)
}

/** What a price in the copy is now, where that is beyond doubt. What isn't put right is named in the brief. */
function newPrice(old: StatedPrice, all: Prices, said?: Prices): string | undefined {
  const isCertain = old.isOffer || old.items.length === 0 || old.isForAll || (old.isBeside && old.isPlain)
  const isSameKind = (other: StatedPrice) => isAboutSame(other, old) && other.kind === old.kind
  if (!isCertain || all.some((other) => other !== old && isSameKind(other))) return
  if (said) {
    const now = said.find((one) => isSameKind(one) || (one.isForAll && old.items.length > 0))
    const isForThese = now && old.items.every((item) => !now.items.length || now.items.includes(item))
    const isMeant = old.isOffer || (now?.isPlain && (now.isBeside || now.isForAll || now.items.length === 0))
    return isForThese && isMeant ? now.price : undefined
  }
  const hasKinds = all.some((other) => other !== old && isAboutSame(other, old))
  const [amount, ...others] = new Set(old.items.map(itemPriceAmount))
  const isOne = !hasKinds && !old.kind && !old.isOffer && others.length === 0
  return isOne && typeof amount === 'number' ? String(amount) : undefined
}

/** Puts the prices in the copy right, by what is said now or by what its items show. */
function correctCopy(draft: CreationDraft, said?: Prices): void {
  const all = pricesInCopy(draft)
  for (const old of [...all].reverse()) {
    const price = newPrice(old, all, said)
    if (price === undefined) continue
    draft.facts = draft.facts.slice(0, old.start) + withAmount(old.price, price) + draft.facts.slice(old.end)
  }
}

/** What the copy asks, where something else was settled. */
export function otherPricesInCopy(draft: CreationDraft): string[] {
  const { items, dialogue } = draft
  const { priceDecision, priceText = '' } = dialogue ?? {}
  const said = statedPrices(priceText, items)
  const isSettledElsewhere = priceDecision === 'store' || priceDecision === 'custom'
  const isOther = ({ price, items: named }: StatedPrice) => {
    const isSaid = (now: StatedPrice) => isSameAmount(now.price, price)
    if (named.length === 0) return isSettledElsewhere && !said.some(isSaid)
    // "Both HK$33" may be about these, too.
    const isInDoubt = said.some((now) => now.items.length === 0)
    return named.some((item) => {
      const own = said.filter((now) => now.items.includes(item))
      const amount = itemPriceAmount(item)
      if (own.length > 0) return !own.some(isSaid)
      return amount === null ? isInDoubt : !isSameAmount(String(amount), price)
    })
  }
  return [
    ...new Set(
      pricesInCopy(draft)
        .filter(isOther)
        .map(({ price }) => price),
    ),
  ]
}

/** The copy says it all by now, and nothing is said twice. */
function isInCopy(draft: CreationDraft, words: string, said: Prices): boolean {
  const copy = pricesInCopy(draft)
  const facts = draft.facts.toLowerCase()
  const isThere = (now: StatedPrice) =>
    !now.isForAll && copy.some((other) => isAboutSame(now, other) && isSameAmount(other.price, now.price))
  const others = said.reduceRight(
    (text, { start, end }) => `${text.slice(0, start)} ${text.slice(end)}`,
    words,
  )
  const own = others.toLowerCase().match(/[\p{L}\d]+/gu) ?? []
  return said.every(isThere) && own.every((word) => facts.includes(word))
}

/** What the ad shows of prices. The merchant's latest words stand in place of those before, and of the items' own prices. */
export function decidePrices(
  draft: CreationDraft,
  dialogue: DialogueState,
  { priceDecision, priceText }: Priced,
  words = priceText,
): void {
  const { items, currency } = draft
  const before = statedPrices(dialogue.priceText, items)
  Object.assign(dialogue, { priceDecision, priceText })
  if (priceDecision === 'hidden' || priceDecision === 'store') {
    for (const { price } of items) price.mode = priceDecision
    if (priceDecision === 'store') correctCopy(draft)
    return
  }
  const said = words === draft.facts ? pricesInCopy(draft) : statedPrices(words, items)
  if (words !== draft.facts && said.length > 0) correctCopy(draft, said)
  const copy = pricesInCopy(draft).filter(({ isBeside }) => isBeside)
  for (const item of items) {
    const { price } = item
    if (isPriced(said, item)) price.mode = 'hidden'
    else if (price.mode === 'hidden' && isPriced(before, item)) keepPrice(item, before, currency)
    else if (isPriced(copy, item)) {
      // Its own price is the later one where it was said.
      if (!words && price.mode === 'hidden') keepPrice(item, copy, currency)
      else if (words && price.mode !== 'custom') price.mode = 'hidden'
    } else if (priceDecision === 'custom' && isItemPriceMissing(item)) price.mode = 'hidden'
  }
  if (priceDecision === 'content' && !words) correctCopy(draft)
  if (priceDecision === 'custom' && isInCopy(draft, words, said))
    Object.assign(dialogue, { priceDecision: 'content', priceText: '' })
}

const parts = /[^\n,，;；、،]*(?:[,،](?=\d)[^\n,，;；、،]*)*(?:[\n,，;；、،]|$)/g

/** The words in pieces of one price each. "Until Sunday" belongs to the price before it. */
function pieces(text: string, stated: Prices): { words: string; own: Prices }[] {
  const found: { words: string; own: Prices }[] = []
  let start = 0
  for (const { index, 0: part } of text.matchAll(parts)) {
    const end = index + part.length
    const own = stated.filter((price) => price.start >= start && price.start < end)
    const words = text.slice(start, end)
    const last = found.at(-1)
    const isEnd = part.endsWith('\n') || end === text.length
    if (own.length === 0 && !isEnd && !hasOfferRule(words)) continue
    start = end
    if (own.length === 0 && last && !last.words.endsWith('\n') && !hasOfferRule(words)) last.words += words
    else found.push({ words, own })
  }
  return found
}

/** Where an item has got another price since, or is gone, the one in the merchant's words goes. */
export function dropOldPrices(
  draft: CreationDraft,
  dialogue: DialogueState,
  before: readonly CreationItem[],
): void {
  const now = (old: CreationItem) => draft.items.find(({ key }) => key === old.key)
  const isChanged = (old: CreationItem) => {
    const item = now(old)
    return !item || !isSame(shownPrice(item), shownPrice(old))
  }
  const stated = statedPrices(dialogue.priceText, before)
  const isOld = ({ items, isForAll }: StatedPrice) => (isForAll ? items.filter(now) : items).some(isChanged)
  const all = pieces(dialogue.priceText, stated)
  const standing = all.filter(({ own }) => !own.some(isOld))
  const dropped = all.filter((piece) => !standing.includes(piece)).flatMap(({ own }) => own)
  const words = standing.map((piece) => piece.words).join('')
  dialogue.priceText = words.replace(/[\s,，;；、،]+$/, '').trimStart()
  for (const old of before) {
    const item = now(old)
    if (item?.price.mode === 'hidden' && !isChanged(old) && isPriced(dropped, item))
      keepPrice(item, dropped, draft.currency)
  }
  correctCopy(draft)
}
