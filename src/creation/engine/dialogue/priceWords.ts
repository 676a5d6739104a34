import { CURRENCY_SYMBOLS, SUPPORTED_CURRENCIES } from '@/core/format/money'
import { plainDigits } from '@/core/text/digits'

/** Reads prices and offers in what a merchant writes, in any of the app's languages. */

const signs = [...SUPPORTED_CURRENCIES, ...Object.values(CURRENCY_SYMBOLS)]
  .join('|')
  .replace(/[.$]/g, String.raw`\$&`)

const amounts = [
  /[$￥¥]\s*\d|\d\s*[$￥¥]/,
  /\d\s*(元|港币|港幣|HKD|CNY|USD|ريال|درهم|دينار|جنيه|دولار)/i,
  // As they are written, since "3 mad days" costs nothing.
  new RegExp(`(${signs})\\s*\\d|\\d\\s*(${signs})`),
]

const offers = [
  /半价|半價|免费|免費|免单|免單|赠|贈|满.*减|滿.*減|买.*送|買.*送|[一二三四五六七八九]\s*折/,
  /free|half|buy.+get/i,
  /نصف|مجان|هدية|هدايا|[اإ]شتر.*([اإ]حصل|خذ)/,
]

/** Digits as 0 to 9, and letters without the marks and the strokes that Arabic may put on them. */
const plain = (text: string) => plainDigits(text).replace(/\p{M}|ـ/gu, '')

export function mentionsPrice(text: string): boolean {
  const words = plain(text)
  return amounts.some((amount) => amount.test(words))
}

const hasOfferWord = (words: string) => offers.some((offer) => offer.test(words))

/** A price or an offer. */
export function hasPriceRule(text: string): boolean {
  const words = plain(text)
  return /\d/.test(words) || hasOfferWord(words)
}

/** An offer that stands without a price: "20 % off", "buy one get one". */
export function hasOfferRule(text: string): boolean {
  const words = plain(text)
  return /\d\s*[折%٪％]/.test(words) || hasOfferWord(words)
}
