import { listed } from '@/core/text/joined'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemPriceAmount, priceLine } from '../draft/itemPrices'
import type { DialogueState } from './dialogueState'
import { laterWishes } from './laterWishes'
import { linesOf } from './textLines'
import { isTypedMenu } from './pastedItems'
import { priceReader } from './priceLines'
import { mentionsPrice, numbersIn, pricesIn } from './priceWords'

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
  const { hasAmount, about } = priceReader(draft)
  const age = (one: string) => newPrices.map((said) => said.includes(one)).lastIndexOf(true)
  const dishes = draft.items
    .filter((item) => itemPriceAmount(item) !== null)
    .map(({ key }) => ({ name: key, keys: [key], age: age(key) }))
  const words = linesOf(priceText)
    .filter(hasAmount)
    .map((line) => ({ name: line, keys: about(line), age: age(line) }))
  const olderOf = (ones: typeof words, others: typeof words) =>
    ones
      .filter((one) =>
        others.some((other) => other.age > one.age && other.keys.some((key) => one.keys.includes(key))),
      )
      .map(({ name }) => name)
  return { dishes: olderOf(dishes, words), words: olderOf(words, [...words, ...dishes]) }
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
  if (isTypedMenu(draft, draft.facts)) return draft.facts
  const { dishPrices } = priceReader(draft)
  const lines = linesOf(draft.facts).filter((line) => mentionsPrice(line) || dishPrices(line))
  return lines.join('\n')
}

/** What the copy, the headline and later wishes ask, where the ad shows other prices or none. */
export function otherAmounts(draft: CreationDraft): string[] {
  const { theme, facts, items, method, dialogue } = draft
  const words = method === 'template' ? '' : (dialogue?.priceText ?? '')
  const shown = [...items.flatMap((item) => itemPriceAmount(item) ?? []), ...numbersIn(words)]
  if (shown.length === 0 && dialogue?.priceDecision !== 'hidden') return []
  const { numbersBeside } = priceReader(draft)
  const asked = [...linesOf(theme), ...linesOf(facts), ...laterWishes(draft)].flatMap((line) => {
    const marked = pricesIn(line)
    return marked.length > 0 ? marked : numbersBeside(line)
  })
  return [...new Set(asked)].filter((price) => !numbersIn(price).some((one) => shown.includes(one)))
}
