import { CURRENCY, NUMERALS, UNIT } from './priceWords'

/** Tells a price that is asked today from all else that has digits in an ad, and from offers. */

/** Each name of an item is one such sign, so that its own digits and words count for nothing. */
const FIRST_NAME = 0xe000
export const nameSign = (place: number) => String.fromCharCode(FIRST_NAME + place)
export const namesIn = (text: string) =>
  [...text.matchAll(new RegExp(NAME, 'g'))].map(([sign]) => sign.charCodeAt(0) - FIRST_NAME)
const NAME = String.raw`[\ue000-\uf8ff]`
/** Stands for the price. */
export const PRICE = '¤'

const anyOf = (...words: string[]) => new RegExp(words.join('|'), 'giu')

const NUMBER = String.raw`\d+(?:[.,]\d+)*`
const CURRENCY_AFTER = String.raw`\s*(?:(?:${CURRENCY})(?!\s*\d)|${UNIT})`
const SUM = String.raw`(?:${CURRENCY})?\s*${NUMBER}(?:${CURRENCY_AFTER})?`
const THINGS = '碗份件個个杯客款隻只位人'
const MONTHS =
  'jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?'
const ARABIC_MONTHS = 'يناير|فبراير|مارس|[أا]بريل|مايو|يونيو|يوليو|[أا]غسطس|سبتمبر|[أا]كتوبر|نوفمبر|ديسمبر'

/** What it cost before, what is saved, and how many there are. */
const otherAmounts = anyOf(
  String.raw`(?:\b(?:was|instead of|originally|normally|usually|usual price|regular price|save)\b|原[價价]?|平[日時时]|[正舊旧][價价]|[減减慳悭]|بدلا? من|كان|وفر)[\s:：]*${SUM}`,
  String.raw`\bfrom ${SUM}(?= to )|由\s*${SUM}(?=[減减至])`,
  String.raw`${SUM} off\b|خصم ${SUM}|${NUMBER}\s*[%٪折](?: off\b)?`,
  String.raw`(?:限[量購购]?|首|前)\s*[\d兩两]+\s*[${THINGS}名]|\b(?:first|limited to) \d+ \p{L}+`,
)
/** Dates, times, sizes and telephone numbers. */
const otherNumbers = anyOf(
  String.raw`\d+\s*(?:[年月日號号時时點点分週周天歲岁]|小[時时])`,
  String.raw`\b(?:\d{4}-\d\d-\d\d|[0-3]?\d/(?:1[0-2]|0?[1-9])(?:/\d+)?|(?:1[0-2]|0?[1-9])/[0-3]?\d(?:/\d+)?)\b`,
  String.raw`\b\d{1,2}(?:st|nd|rd|th)?\s*(?:${MONTHS})\b|\b(?:${MONTHS})\s*\d{1,2}(?:st|nd|rd|th)?(?:\s*[-–]\s*\d{1,2})?\b|\bsince \d{4}`,
  String.raw`\d+ (?:${ARABIC_MONTHS})`,
  String.raw`\b\d{1,2}(?::\d\d)?\s*[ap]m\b|\d{1,2}:\d\d`,
  String.raw`\b(?:\d+|one|two|three|four|five|six|seven|ten)\s*(?:minutes?|hours?|days?|nights?|weeks?|months?|years?)\b`,
  String.raw`[${NUMERALS}]\s*(?:個|个)?(?:[年月日天週周]|星期|禮拜|礼拜|小[時时])`,
  String.raw`\b\d+(?:\.\d+)?\s*(?:ml|cl|l|oz|g|kg|cm|inch(?:es)?|毫升|克|安士|吋|寸|مل|جم)(?!\p{L})`,
  String.raw`\+?\d{2,}(?:[ -]\d{2,})+|\d{7,}`,
)
/** Several at once or a set: what one item costs alone stays as it is. After the price, most such words say when it holds. */
const offers = anyOf(
  String.raw`(?:${[
    String.raw`[+＋]|\b(?:any(?! ?(?:time|day))|both|pair|two|three|four|second|set|combo|add|extra|buy(?! (?:now|today)))\b`,
    String.raw`\b(?!1\b)\d+ (?:for|bowls|cups|plates|pieces|pcs|people|persons)\b`,
    String.raw`\b(?!1\b)\d+ ?[x×]|[x×] ?\d|(?<![\d/.:-])(?!1\b)\b\d+ ?${NAME}`,
    String.raw`(?:[兩两二三四五六]|(?<!\d)(?!1\D)\d+\s*)[${THINGS}]|第[二2]|任[選选揀]|套餐|[加配連连滿满]|[買买].*送`,
    'أي |اثن|ثلاث|الثاني|وجبة|(?:كوب|طبق)(?:ان|ين)',
    String.raw`(?<=(?:\p{L}|${NAME}).*)(?:\bwith\b(?! (?:a )?free)|مع )`,
  ].join('|')})(?=.*${PRICE})`,
  String.raw`${PRICE}\s*for (?:both|two|three|four|(?!1\b)\d+)\b|${PRICE}\s*(?:[兩两二三四五六]|(?!1\D)\d+\s*)[${THINGS}]`,
)
/** Around an amount, they name no item. */
const saysNothing = anyOf(
  String.raw`\b(?:now|only|just|new|special|prices?|each|every|all|per|for|at|is|to|the|an?|today|tonight|bowl|cup|plate|piece)\b`,
  String.raw`\b(?:until|till|from|on|before|after|during|day|time|week|weekends?|(?:mon|tues|wednes|thurs|fri|satur|sun)days?|${MONTHS})\b`,
  String.raw`一律|[早午晚]市|星期[一二三四五六日]?|一?[${THINGS}]|[現现在要需售特優优惠價价錢钱格新每各均全部半今天日晚至到起直止由限期減减]`,
  String.raw`الآن|فقط|بسعر|السعر|سعر|خاص|اليوم|للكل|لكل|للطبق|حتى|(?<!\p{L})ب(?!\p{L})|${ARABIC_MONTHS}`,
)

const withCurrency = new RegExp(String.raw`(?:${CURRENCY})\s*${NUMBER}|${NUMBER}${CURRENCY_AFTER}`, 'gi')
const withoutCurrency = [
  // Beside the name or at the end only, as other things are counted, too.
  new RegExp(
    String.raw`(?<=${NAME}[\s:：·–-]*)${NUMBER}(?=\s*(?:\p{P}|until|till|only|now|today|from|[至到起直只]|حتى|فقط))|${NUMBER}(?=[^\p{L}\d%٪]*$)`,
    'gu',
  ),
  /(?<=^\P{L}*)(?:free|免[費费]|مجان\p{L}*)(?=\P{L}*$)/gu,
]

/** What may be a price in a text as it was typed. */
export const typedAmount = new RegExp(
  String.raw`(?:${CURRENCY})\s*${NUMBER}|(?:${NUMBER}|[${NUMERALS}]+)${CURRENCY_AFTER}|(?<=${NAME}[\s:：·–-]*)${NUMBER}(?=\s*(?:(?:and|[&/／及和同與与跟]|و)?\s*${NAME}|\P{L}*$))`,
  'giu',
)

/** As long as before: what isn't asked today is blank. */
export const withoutOthers = (text: string) =>
  text.replace(otherAmounts, (amount) => ' '.repeat(amount.length))

/** The prices in a text, and what it says beside them. */
export function currentPrices(text: string): { prices: readonly string[]; beside: string } {
  const current = text.replace(otherAmounts, ' ')
  const rest = current.replace(otherNumbers, ' ')
  const [form, words] = current.search(withCurrency) >= 0 ? [withCurrency, current] : [undefined, rest]
  const price = form ?? withoutCurrency.find((one) => rest.search(one) >= 0)
  return price
    ? { prices: words.match(price) ?? [], beside: words.replace(price, ` ${PRICE} `) }
    : { prices: [], beside: rest }
}

export const isForSeveral = (beside: string) => beside.replace(otherNumbers, ' ').search(offers) >= 0

const wordsIn = (text: string) => text.match(/\p{L}+/gu) ?? []

/** The words beside a price that may name something. */
export const namingWords = (beside: string) =>
  wordsIn(beside.replace(otherNumbers, ' ').replace(saysNothing, ' '))

const kinds =
  /^(?:特?[大中細细小凍冻熱热]|large|medium|regular|small|big|hot|iced|cold|كبير|صغير|وسط|حار|ساخن|بارد)$/

/** Of whatever was named before, one kind costs this. */
export const isKind = (word: string) => kinds.test(word)

/** The same, unabridged: "cup" says nothing, but belongs to "cup noodles". */
export const subjectOf = (beside: string) =>
  wordsIn(beside.replace(otherNumbers, ' '))
    .filter((word) => namingWords(word).length > 0)
    .join(' ')
