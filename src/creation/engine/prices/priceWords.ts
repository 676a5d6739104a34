import { CURRENCY_SYMBOLS } from '@/core/format/money'
import { plainDigits } from '@/core/text/digits'

/** Reads prices and offers in what a merchant writes, in any of the app's languages. */

const escaped = (text: string) => text.replace(/[.$]/g, String.raw`\$&`)

/** What is written for a currency, with all that it may mean: a bare dollar is nobody's in particular. */
const currencies: readonly (readonly [words: string, meant: readonly string[]])[] = [
  ...Object.entries(CURRENCY_SYMBOLS).map(
    ([code, symbol = code]) => [escaped(`${code}|${symbol}`), [code]] as const,
  ),
  ['港[币幣元]', ['HKD']],
  ['人民[币幣]|￥|RMB', ['CNY']],
  ['美[元金]', ['USD']],
  ['درا?هم|Dhs', ['AED', 'MAD']],
  ['ريال', ['SAR', 'QAR', 'OMR']],
  ['دينار|دنانير', ['KWD', 'BHD', 'JOD']],
  ['KD', ['KWD']],
  ['جنيه', ['EGP']],
  [String.raw`\$|dollars?|دولار`, []],
]

/** Stands before an amount or after it. */
export const CURRENCY = currencies.map(([words]) => words).join('|')
/** Only ever stands after one, in any currency. Feasts and good wishes begin with the same sign. */
export const UNIT = '元(?!旦|宵|復始|复始|及第)|蚊|[塊块][錢钱]'

/** The currencies that a price may be in. It may also name none. */
export const currenciesOf = (price: string) =>
  currencies.find(([words]) => new RegExp(words, 'i').test(price))?.[1]

const DIGITS = '零一二三四五六七八九'
const TENS: Partial<Record<string, number>> = { 十: 10, 百: 100, 千: 1000 }
export const NUMERALS = `${DIGITS}兩两十百千廿卅`

/** "一百二" is 120, and "一百零二" is 102. */
function numeralValue(numeral: string): number {
  let total = 0
  let digits = 0
  let place = 1
  for (const sign of numeral
    .replace(/[兩两]/g, '二')
    .replace('廿', '二十')
    .replace('卅', '三十')) {
    const ten = TENS[sign]
    if (ten) {
      total += (digits || 1) * ten
      digits = 0
      place = ten / 10
    } else {
      digits = digits * 10 + DIGITS.indexOf(sign)
      if (sign === '零') place = 1
    }
  }
  return total + digits * place
}

/** Who came first three times is wished the same again: 連中三元. */
const numeralPrice = new RegExp(`([連连]中)?([${NUMERALS}]+)(?=\\s*(?:${CURRENCY}|${UNIT}))`, 'g')

/** Digits and the numerals of prices as 0 to 9, and letters without the marks and the strokes that Arabic may put on them. */
export const plainWords = (text: string) =>
  plainDigits(text)
    .replace(/\p{M}|ـ/gu, '')
    .replace(/٫/g, '.')
    .replace(/٬/g, ',')
    .replace(numeralPrice, (words, wish: string | undefined, numeral: string) =>
      wish ? words : String(numeralValue(numeral)),
    )

const amounts = [
  // As they are written, since "3 mad days" costs nothing.
  new RegExp(`(${CURRENCY})\\s*\\d|\\d\\s*(${CURRENCY}|${UNIT})`),
  /\d\s*(HKD|CNY|USD)/i,
]

const offers = [
  /半价|半價|免费|免費|免单|免單|赠|贈|满.*减|滿.*減|买.*送|買.*送|[满滿].*送|(?:^|[\s，,、；;。！!+＋加再即另仲還还改做為为])送(?![貨货餐外上到達达給给禮礼遞递祝福花])|[一二三四五六七八九]\s*折/,
  /free|half|buy.+get|\b(?:\d|two|three) for (?:\d|one|two)\b/i,
  /نصف|مجان|هدية|هدايا|[اإ]شتر.*([اإ]حصل|خذ)/,
]

export function mentionsPrice(text: string): boolean {
  const words = plainWords(text)
  return amounts.some((amount) => amount.test(words))
}

const hasOfferWord = (words: string) => offers.some((offer) => offer.test(words))

/** A price or an offer. */
export function hasPriceRule(text: string): boolean {
  const words = plainWords(text)
  return /\d/.test(words) || hasOfferWord(words)
}

const spelledOut = new RegExp(`[${NUMERALS}]{2}|percent`, 'i')
const days =
  /\b(?:until|till)\b|(?:mon|tues|wednes|thurs|fri|satur|sun)day|星期|[週周][一二三四五六日末]|[禮礼]拜|حتى|الأحد|الاثنين|الثلاثاء|الأربعاء|الخميس|الجمعة|السبت/i

const terms = /\b(?:prices?|dates?)\b|[價价][錢钱格]|日期|سعر|[أا]سعار|تاريخ/i
const changes =
  /\b(?:no|not|hide|without|remove|delete|drop|take|leave|left out|wrong)\b|n['’]t\b|[唔不錯错]|[隱隐]藏|[刪删]|取消|去掉|بدون|دون|لا |[أا]حذف|[إأا]خف|خط[أا]|غير صحيح/i
/** Colours and sizes are also in the names of dishes. */
const looks =
  /\b(?:(?:bigg|larg|small|bold|bright|clear)er|bold|colou?r|fonts?|letters|in (?:a )?(?:big|large|red|gold|yellow|white|black|green|blue)|stand out|top|bottom|corner|middle|cent(?:re|er)|left|to the right)\b|[放變变整更太夠够][大細细小粗]|[大細细小粗](?:啲|些|一[點点])|[色字]|[顯显]眼|突出|醒目|清[楚晰]|[左右]|中[間间]|[上下旁][面邊边]|كبّ?ر|صغّ?ر|[أا]وضح|لون|بخط|[أا]على|[أا]سفل/i

/** A price, an offer or a time, also one that is to change or to go. "Make the price bigger" only says how it looks. */
export const saysTerms = (text: string) =>
  hasPriceRule(text) ||
  spelledOut.test(text) ||
  days.test(text) ||
  (terms.test(text) && (changes.test(text) || !looks.test(text)))

/** An offer that stands without a price: "20 % off", "buy one get one". */
export function hasOfferRule(text: string): boolean {
  const words = plainWords(text)
  return /\d\s*[折%٪％]/.test(words) || hasOfferWord(words)
}

const discount =
  /\d[\d.]*\s*折|\d[\d.]*\s*[%٪％]\s*(?:off|discount|خصم)|خصم[^\d%٪]{0,12}(?:\d+\s*[%٪]|[%٪]\s*\d+)/gi

/** Discounts with the percentage that is left to pay: 80 for "20% off" and for "八折". "30% less sugar" is none. */
export function discountsIn(text: string): Map<string, number> {
  const words = plainWords(text).replace(
    /([一二三四五六七八九]+)(\s*折)?/g,
    (written, numeral: string, sign?: string) => (sign ? numeralValue(numeral) + sign : written),
  )
  return new Map(
    words.match(discount)?.map((one) => {
      const [number = 0] = numbersIn(one)
      if (!one.includes('折')) return [one, 100 - number]
      return [one, number < 10 ? number * 10 : number]
    }),
  )
}

const months =
  'jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec|يناير|فبراير|مارس|[أا]بريل|مايو|يونيو|يوليو|[أا]غسطس|سبتمبر|[أا]كتوبر|نوفمبر|ديسمبر'
/** "5", "5-7" */
const SPAN = String.raw`\d+(?:st|nd|rd|th)?(?:\s*(?:[-–~]|to|إلى)\s*\d+(?:st|nd|rd|th)?)?`
/** "24/12", "12/24/2026" and "2026/12/24"; "18/20" are the prices of a small one and a large one. */
const DAY = String.raw`\b(?:\d{4}/)?(?:[0-3]?\d/(?:0?[1-9]|1[0-2])|(?:0?[1-9]|1[0-2])/[0-3]?\d)(?:/\d{2,4})?\b`
/** Whom to call, when, and for how many; or money, which is none of these: "$30日本拉麵". */
const moneyOrNoPrice = new RegExp(
  [
    String.raw`([$¥]\s*\d+(?:[.,]\d+)*)`,
    String.raw`\d{4}[ -]?\d{3,}|\d+\s*:\s*\d+|${DAY}|\d+\s*[至到](?=\d+\s*[日號号时時點点])`,
    String.raw`${SPAN}\s*(?:[年月日號号时時名位份碗杯件個个歲岁款次天]|人(?!民)|ml\b|cups|[點点](?!心)|[ap]\.?m\b|guests|customers|${months})`,
    String.raw`(?:\b(?:first|(?:${months})[a-z]*\.?)|首|الساعة|أول)\s*${SPAN}`,
  ].join('|'),
  'gi',
)
const share =
  /\d+(?:\.\d+)?\s*[折%٪％]|[%٪％]\s*\d+|[买買]\s*\d+\s*[送贈赠]\s*\d+|buy\s*\d+,?\s*get\s*\d+|\b\d\s*for\s*\d\b|\b\d+th\b|第\s*\d+/gi

/** What a text says of how much, and not only of how much less, until when or whom to call. */
export const withoutShares = (text: string) =>
  plainWords(text).replace(moneyOrNoPrice, '$1').replace(share, '')

const NUMBER = String.raw`\d+(?:[.,]\d+)*`

/** What more or less costs, what is given, or from which sum on: "加蛋$5", "$5 off", "free drink over $100". */
const extra = new RegExp(
  `(?:加(?!州|坡|拿大|推特)[^\\d\\s,，、。；;]{0,6}|[+＋滿满減减送贈赠慳悭省平費费]|\\b(?:extra(?: [a-z]+)?|over|above|save)|فوق|خصم)\\s*(?:${CURRENCY})?\\s*${NUMBER}|${NUMBER}\\s*(?:${CURRENCY}|${UNIT})?\\s*off\\b`,
  'gi',
)

/** Whether it says what something costs. */
export const hasAmount = (text: string) => /\d/.test(withoutShares(text).replace(extra, ''))

const amountWithCurrency = new RegExp(
  `(?:${CURRENCY})\\s*${NUMBER}|${NUMBER}\\s*(?:${CURRENCY}|${UNIT})`,
  'g',
)

export const pricesIn = (text: string): string[] => plainWords(text).match(amountWithCurrency) ?? []

export const numbersIn = (text: string) =>
  (plainWords(text).match(new RegExp(NUMBER, 'g')) ?? []).map((number) => Number(number.replaceAll(',', '')))

/** "$10 off" and "10% off" are two offers. */
const noLetters = new RegExp(`${CURRENCY}|${UNIT}|[^\\p{L}%٪％]+`, 'giu')

/** The same for a price and its newer one. */
export const withoutFigures = (line: string) => plainWords(line).toLowerCase().replace(noLetters, '')

/** What a line says, however its money and its digits are written. */
export const gistOf = (line: string) => [withoutFigures(line), ...numbersIn(line)].join(' ')
