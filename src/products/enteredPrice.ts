import { getCurrency, hasThreeDecimals } from '@/core/format/money'
import { plainDigits } from '@/core/text/digits'

/** As typed, or the service's number until somebody edits it; empty for none. */
export type EnteredPrice = string | number

const PRICE_MAX = 99_999_999.99

const THOUSANDS = /^[1-9]\d{0,2}([,،，٬]\d{3})+(?=$|[.٫．])/

/** A pasted price may bring marks that nobody sees. */
const visible = (entered: EnteredPrice) => plainDigits(String(entered)).replace(/\p{Cf}/gu, '')

/** A comma before two digits or fewer can only stand for a point; before three it means thousands. */
const plainPrice = (entered: EnteredPrice) =>
  visible(entered)
    .replace(THOUSANDS, (grouped) => grouped.replace(/\D/g, ''))
    .replace(/[٫．]|[,،，](?=\d{0,2}$)/, '.')

export const hasPrice = (entered: EnteredPrice) => plainPrice(entered) !== ''

function isPrice(entered: EnteredPrice, thirdDecimal: string): boolean {
  // Where prices have three decimals, "1,250" may be either.
  if (thirdDecimal && THOUSANDS.test(visible(entered))) return false
  const price = plainPrice(entered)
  const form = new RegExp(`^(\\d+\\.?|\\d*\\.\\d{1,2}${thirdDecimal})$`)
  return price === '' || (form.test(price) && Number(price) <= PRICE_MAX)
}

/** Products keep two decimals. Dinars are written with three, of which the last may be a zero. */
export const isValidPrice = (entered: EnteredPrice) =>
  isPrice(entered, hasThreeDecimals(getCurrency()) ? '0?' : '')

/** An ad can say what the currency can. */
export const isValidAdPrice = (entered: EnteredPrice, currency: string) =>
  isPrice(entered, hasThreeDecimals(currency) ? '\\d?' : '')

/** 0 for none. Only to be relied on when the price is valid. */
export const priceOf = (entered: EnteredPrice) => Number(plainPrice(entered))
