import { plainDigits } from '@/core/text/digits'
import { listed } from '@/core/text/joined'
import { hasPrice, isValidPrice, priceOf } from '@/products/enteredPrice'
import { createCreationItem, type CreationItem } from '../draft/creationItem'
import { MAX_ITEMS } from '../draft/draftOptions'

const SIGN = String.raw`HK\$|HKD|US\$|USD|CNY|¥|￥`
const UNIT = '元|港币|港幣'

const priceAtEnd = new RegExp(`^(.+?) (${SIGN})? ?(\\d+(?:[.,،，٫．]\\d{1,2})?) ?(${UNIT})?$`, 'i')
const aroundAmount = new RegExp(`^(${SIGN})\\s*|\\s*(${UNIT})$`, 'gi')
const currencyName = new RegExp(`${SIGN}|港币|港幣`, 'i')

/** Name, price, size, category and whatever else the line has in columns; or a name with its price at the end. */
function columnsOf(line: string): string[] {
  const columns = line.split(/[\t|｜]/).map((column) => column.trim())
  if (columns.length > 1) return columns
  const text = line.replace(/\s+/g, ' ')
  const [, name, sign, amount, unit] = plainDigits(text).match(priceAtEnd) ?? []
  if (!name) return [line]
  return [text.slice(0, name.length), [sign, amount, unit].filter(Boolean).join(' ')]
}

function currencyOf(price: string): string | undefined {
  const [name] = price.match(currencyName) ?? []
  if (!name) return undefined
  if (/HK|港/i.test(name)) return 'HKD'
  return /US/i.test(name) ? 'USD' : 'CNY'
}

/** The amount that a price states in the draft's currency, and nothing else beside it. */
function amountIn(price: string, currency: string): number | null {
  const amount = price.replace(aroundAmount, '')
  const isAmount = hasPrice(amount) && isValidPrice(amount)
  return isAmount && (currencyOf(price) ?? currency) === currency ? priceOf(amount) : null
}

function itemOf(line: string, currency: string): CreationItem {
  const [name = '', price = '', size, category = '', ...more] = columnsOf(line)
  const item = createCreationItem()
  const amount = amountIn(price, currency)
  if (amount !== null) item.price = { mode: 'custom', amount, storeAmount: null }
  // A price that says more than an amount is kept in its words.
  const specification = listed(size, ...more, amount === null ? price : '')
  return { ...item, name, category, specification }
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
