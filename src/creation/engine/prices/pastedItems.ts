import { CURRENCY_SYMBOLS } from '@/core/format/money'
import { plainDigits } from '@/core/text/digits'
import { listed } from '@/core/text/joined'
import { hasPrice, isValidAdPrice, priceOf } from '@/products/enteredPrice'
import { linesOf } from '../dialogue/textLines'
import type { CreationDraft } from '../draft/creationDraft'
import { createCreationItem, type CreationItem, type ItemPrice } from '../draft/creationItem'
import { MAX_ITEMS } from '../draft/draftOptions'
import { CURRENCY, currenciesOf, NUMERALS, plainWords, UNIT } from './priceWords'

const FREE = '免[費费]|مجان[اًية]*'
const AMOUNT = `\\d{1,3}(?:[,،，٬]\\d{3})+(?:[.٫．]\\d{1,2})?|\\d+(?:[.,،，٫．]\\d{1,3})?|[${NUMERALS}]+(?= ?(?:${CURRENCY}|${UNIT}))|${FREE}`

/** Only what names its currency may follow the name without a blank: "奶茶18元", but "Formula 1". */
const priceAtEnd = new RegExp(
  `^(?!(?:${CURRENCY}) ?\\d)(.+? |.*?[^\\d ${NUMERALS}])(?:(${CURRENCY}) ?)?(${AMOUNT}) ?(${CURRENCY}|${UNIT})?$`,
  'i',
)
const severalAtEnd = /^(.+?) ([^\s\d/／]*\d[^\s/／]*(?: ?[/／] ?[^\s\d/／]*\d[^\s/／]*)+)$/
const aroundAmount = new RegExp(`^(?:${CURRENCY})\\s*|\\s*(?:${CURRENCY}|${UNIT})$`, 'gi')
const free = new RegExp(`^(?:free|${FREE})$`, 'i')

/** Name, price, size, category and whatever else the line has in columns; or a name with its price at the end. */
function columnsOf(line: string): string[] {
  const columns = line.split(/[\t|｜]/).map((column) => column.trim())
  if (columns.length > 1) return columns
  const text = line.replace(/\s+/g, ' ')
  const plain = plainDigits(text)
  const [, dish, prices] = plain.match(severalAtEnd) ?? []
  if (dish && prices) return [text.slice(0, dish.length), prices]
  const [, name = '', sign, amount = '', unit] = plain.match(priceAtEnd) ?? []
  // "11:30" is a time, and a longer number is one to call.
  const isBehindSign = /\D[:：…]$/.test(name) && amount.length < 7
  if (!(name.endsWith(' ') || isBehindSign || sign || unit)) return [line]
  return [text.slice(0, name.length).trim(), [sign, amount, unit].filter(Boolean).join(' ')]
}

/** What a price states when it is an amount in the draft's currency, and nothing beside it. */
export function readPrice(price: string, currency: string): Partial<ItemPrice> | null {
  if (free.test(price)) return { mode: 'custom', amount: 0 }
  const entered = plainWords(price).replace(aroundAmount, '')
  if (!hasPrice(entered) || !isValidAdPrice(entered, currency)) return null
  const amount = priceOf(entered)
  const named = currenciesOf(price) ?? [currency]
  const isBareDollar = named.length === 0
  // A bare dollar is meant where people pay in dollars. Elsewhere the merchant confirms whose dollars they are.
  const isMeant = isBareDollar ? CURRENCY_SYMBOLS[currency]?.endsWith('$') : named.includes(currency)
  if (isMeant) return { mode: 'custom', amount }
  return isBareDollar ? { amount } : null
}

/** "1. Milk tea:", "• Milk tea …" */
const aroundName = /^\d{1,3}[.)、．]\s*(?!\d)|^•\s*|[\s:：·…–—-]+$/g

function itemOf(line: string, currency: string): CreationItem {
  const [name = '', price = '', size, category = '', ...more] = columnsOf(line)
  const item = createCreationItem()
  const read = readPrice(price, currency)
  // A price that says more than an amount is kept in its words.
  const specification = listed(size, ...more, read ? '' : price)
  return {
    ...item,
    name: name.replace(aroundName, '') || name,
    category,
    specification,
    price: { ...item.price, ...read },
  }
}

/** The items of a list that the merchant pasted, one a line: "Latte 28" or "Latte | 28 | large | Drinks". */
export function parsePastedItems(
  text: string,
  currency: string,
): { items: CreationItem[]; problem?: 'empty' | 'tooMany' } {
  // Chats set marks around what runs the other way, which nobody sees.
  const lines = text.split('\n').map((line) => line.replace(/\p{Bidi_Control}/gu, '').trim())
  const filled = lines.filter(Boolean)
  if (filled.length === 0) return { items: [], problem: 'empty' }
  if (filled.length > MAX_ITEMS) return { items: [], problem: 'tooMany' }
  return { items: filled.map((line) => itemOf(line, currency)) }
}

/** A dish with its price, typed as in a list; null for anything else. */
export function typedDish(words: string, currency: string): string | null {
  const [item] = parsePastedItems(words, currency).items
  return item && item.price.amount !== null ? listed(item.name, item.specification).toLowerCase() : null
}

/** A menu as the talk asks for it: dishes with their prices, each on its line. */
export function isTypedMenu({ scene, currency }: CreationDraft, text: string): boolean {
  const lines = linesOf(text)
  return scene === 'menu' && lines.length > 0 && lines.every((line) => typedDish(line, currency))
}
