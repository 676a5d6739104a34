import { listed } from '@/core/text/joined'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemPriceAmount, priceLine } from '../draft/itemPrices'
import type { DialogueState } from './dialogueState'
import { laterWishes } from './laterWishes'
import { linesOf } from './textLines'
import { priceReader } from './priceLines'
import { discountsIn, mentionsPrice, numbersIn, pricesIn, withoutShares } from './priceWords'

/** What an ad says of prices: a line for each dish that shows one, and the merchant's own words. */

type Items = readonly CreationItem[]

type Shown = Pick<CreationDraft, 'currency' | 'language'> & { items: Items }

const dishLines = ({ items, currency, language }: Shown) =>
  items.flatMap((item) => {
    const amount = itemPriceAmount(item)
    return amount === null ? [] : listed(item.name, item.specification, priceLine(amount, currency, language))
  })

/** All that the ad says of prices, the merchant's own words last. */
export const shownPrices = (shown: Shown, words = '') => [...dishLines(shown), ...linesOf(words)].join('\n')

/** What stands beside something newer about the same dish: dishes by their keys, and lines of words. */
export function olderPrices(
  draft: Shown,
  { priceText, newPrices = [] }: Pick<DialogueState, 'priceText' | 'newPrices'>,
) {
  const { pricedIn } = priceReader(draft)
  const age = (one: string) => newPrices.map((said) => said.includes(one)).lastIndexOf(true)
  const dishes = draft.items.filter((item) => itemPriceAmount(item) !== null).map(({ key }) => key)
  const words = linesOf(priceText)
  const newestFirst = [
    ...dishes.map((key) => ({ one: key, dishes: [key], age: age(key) })),
    ...words.map((line) => ({ one: line, dishes: [...pricedIn(line)], age: age(line) })),
  ].sort((a, b) => b.age - a.age)
  // What goes itself makes nothing else go.
  const standing: typeof newestFirst = []
  for (const next of newestFirst) {
    const isRenewed = standing.some(
      (newer) => newer.age > next.age && newer.dishes.some((key) => next.dishes.includes(key)),
    )
    if (!isRenewed) standing.push(next)
  }
  const isOlder = (one: string) => !standing.some((other) => other.one === one)
  return { dishes: dishes.filter(isOlder), words: words.filter(isOlder) }
}

/** What the ad may say: all of it, or nothing older beside something newer. What is new comes first, then what differs. */
export function priceChoices(draft: Shown, dialogue: DialogueState): { newer: string; both: string } {
  const { dishes, words } = olderPrices(draft, dialogue)
  const older = [...dishes, ...words]
  const fresh = (dialogue.newPrices ?? []).flat().filter((one) => !older.includes(one))
  const lines = (belongs: (one: string) => boolean) => [
    ...linesOf(dialogue.priceText).filter(belongs),
    ...dishLines({ ...draft, items: draft.items.filter(({ key }) => belongs(key)) }),
  ]
  const news = lines((one) => fresh.includes(one))
  const others = lines((one) => !fresh.includes(one) && !older.includes(one))
  return {
    newer: [...news, ...others].join('\n'),
    both: [...news, ...lines((one) => older.includes(one)), ...others].join('\n'),
  }
}

/** What is said without an amount: "buy one, get one free". */
export function offersIn(draft: CreationDraft, words: string): string {
  const { hasAmount } = priceReader(draft)
  return linesOf(words)
    .filter((line) => !hasAmount(line))
    .join('\n')
}

/** The lines of the copy that say a price. Years and times stand in it, too. */
export function pricesInCopy(draft: CreationDraft): string {
  const { dishPrices } = priceReader(draft)
  const lines = linesOf(draft.facts).filter((line) => mentionsPrice(line) || dishPrices(line))
  return lines.join('\n')
}

/** What the copy, the headline and later wishes ask, where the ad shows other prices or none. */
export function otherAmounts(draft: CreationDraft): string[] {
  const { theme, facts, items, method, dialogue } = draft
  const words = method === 'template' ? '' : (dialogue?.priceText ?? '')
  const discounts = [...discountsIn(words).values()]
  const shownOf = (dishes: Items) => [
    ...dishes.flatMap((item) => itemPriceAmount(item) ?? []),
    ...numbersIn(withoutShares(words)),
  ]
  const shown = shownOf(items)
  const saysPrices = shown.length > 0 || dialogue?.priceDecision === 'hidden'
  const { dishesIn, numbersBeside } = priceReader(draft)
  const others = [...linesOf(theme), ...linesOf(facts), ...laterWishes(draft)].flatMap((line) => {
    const marked = pricesIn(line)
    const named = dishesIn(line)
    // What another dish costs is no price of this one.
    const amounts = named.length > 0 ? shownOf(named) : shown
    const prices = (marked.length > 0 ? marked : numbersBeside(line)).filter(
      (price) => !numbersIn(price).some((one) => amounts.includes(one)),
    )
    const offers = [...discountsIn(line)].filter(([, left]) => !discounts.includes(left))
    return [...(saysPrices ? prices : []), ...(discounts.length > 0 ? offers.map(([offer]) => offer) : [])]
  })
  return [...new Set(others)]
}
