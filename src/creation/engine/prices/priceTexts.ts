import { listed } from '@/core/text/joined'
import { laterWishes } from '../dialogue/laterWishes'
import { linesOf } from '../dialogue/textLines'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemPriceAmount, priceLine } from '../draft/itemPrices'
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

/** The same, with what is said of some dishes first, as long menus are cut off. */
export function shownFirst(draft: Shown, words: string, dishes: readonly string[]): string {
  const { pricedIn } = priceReader(draft)
  const isAbout = (line: string) => dishes.some((key) => pricedIn(line).has(key))
  const lines = [...linesOf(words), ...dishLines(draft)]
  return [...lines.filter(isAbout), ...lines.filter((line) => !isAbout(line))].join('\n')
}

/** What is said beside prices, such as "buy one, get one free"; where these are hidden, without any amount. */
export function offersIn(draft: CreationDraft, words: string, isHidden = false): string {
  const { hasAmount } = priceReader(draft)
  return linesOf(words)
    .filter((line) => !hasAmount(line) && !(isHidden && mentionsPrice(line)))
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
