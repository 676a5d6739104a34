import { plainDigits } from '@/core/text/digits'

/** As typed, or the service's number until somebody edits it; empty for none. */
export type EnteredPrice = string | number

const PRICE_MAX = 99_999_999.99

/**
 * Any mark before two digits or fewer can only stand for a point; before three it may mean thousands. A pasted price
 * may bring marks that nobody sees.
 */
const plainPrice = (entered: EnteredPrice) =>
  plainDigits(String(entered))
    .replace(/\p{Cf}/gu, '')
    .replace(/[,،，٫．](?=\d{0,2}$)/, '.')

export const hasPrice = (entered: EnteredPrice) => plainPrice(entered) !== ''

export function isValidPrice(entered: EnteredPrice): boolean {
  const price = plainPrice(entered)
  return price === '' || (/^(\d+\.?|\d*\.\d{1,2})$/.test(price) && Number(price) <= PRICE_MAX)
}

/** 0 for none. Only to be relied on when the price is valid. */
export const priceOf = (entered: EnteredPrice) => Number(plainPrice(entered))
