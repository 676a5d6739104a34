import { CURRENCY, NUMERALS, UNIT } from './priceWords'

/** Tells a price that is asked today from all else that has digits in an ad, and from offers. */

/** Each name of an item is one such sign, so that its own digits and words count for nothing. */
const FIRST_NAME = 0xe000
export const nameSign = (place: number) => String.fromCharCode(FIRST_NAME + place)
const NAME = String.raw`[\ue000-\uf8ff]`
export const namesIn = (text: string): number[] => [
  ...new Set([...text.matchAll(new RegExp(NAME, 'g'))].map(([sign]) => sign.charCodeAt(0) - FIRST_NAME)),
]

const anyOf = (...words: string[]) => new RegExp(words.join('|'), 'giu')
/** What isn't looked for leaves the rest in its place. */
const blank = (text: string, words: RegExp, sign = ' ') =>
  text.replace(words, (found) => sign.repeat(found.length))

const NUMBER = String.raw`\d+(?:[.,٫]\d+)*`
const RANGE = String.raw`${NUMBER}(?:\s*[-–~]\s*${NUMBER})?`
const CURRENCY_AFTER = String.raw`\s*(?:(?:${CURRENCY})(?!\s*\d)|${UNIT})`
const SUM = String.raw`(?:${CURRENCY})?\s*${NUMBER}(?:${CURRENCY_AFTER})?`
const THINGS = '碗份件個个杯碟客款隻只位人'
const MONTHS =
  'jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?'
const ARABIC_MONTHS = 'يناير|فبراير|مارس|[أا]بريل|مايو|يونيو|يوليو|[أا]غسطس|سبتمبر|[أا]كتوبر|نوفمبر|ديسمبر'
const NOW = 'now|[改變变]|而家|[現现][在售]?|[→➜➡⇒]|[-=]>'

/** What it cost before, what is saved, and how many there are. */
const otherAmounts = anyOf(
  String.raw`(?:\b(?:was|instead of|originally|normally|usually|usual price|regular price|save)\b|原[價价]?|平[日時时]|[平貴贵減减][咗了]|唔[係系]|不是|not|[正舊旧][價价]|[減减慳悭]|بدلا? من|كان|وفر)[\s:：]*${SUM}`,
  String.raw`\bfrom ${SUM}(?= to )|由\s*${SUM}(?=\s*[減减至到改變变加])|من ${SUM}(?= إلى)|${SUM}(?=[\s,，]*(?:${NOW})[^\d\n]{0,6}\d)`,
  String.raw`${SUM} (?:off|less|cheaper|more)\b|خصم ${SUM}|${NUMBER}\s*[%٪折](?: off\b)?`,
  String.raw`(?:限[量購购]?|首|前)\s*[\d兩两]+\s*[${THINGS}名]?|\b(?:first|limited to) \d+ \p{L}+`,
)
/** Dates, times, sizes and telephone numbers. */
const otherNumbers = anyOf(
  String.raw`\d+\s*(?:[年月日號号時时點点分週周天歲岁]|小[時时]|mins?\b)`,
  String.raw`\b(?:\d{4}-\d\d-\d\d|[0-3]?\d/(?:1[0-2]|0?[1-9])(?:/\d+)?|(?:1[0-2]|0?[1-9])/[0-3]?\d(?:/\d+)?)\b`,
  String.raw`\b\d{1,2}(?:st|nd|rd|th)?\s*(?:${MONTHS})\b|\b(?:${MONTHS})\s*\d{1,2}(?:st|nd|rd|th)?(?:\s*[-–]\s*\d{1,2})?\b|\bsince \d{4}`,
  String.raw`\d+ (?:${ARABIC_MONTHS})`,
  String.raw`\b\d{1,2}(?::\d\d)?\s*[ap]m\b|\d{1,2}:\d\d|\d{1,2}\s*[-–至到]\s*\d{1,2}(?!\s*[\d年月日])|\b(?:from \d+ to|before|after|until|till) \d{1,2}\b`,
  String.raw`\b(?:\d+|one|two|three|four|five|six|seven|ten)\s*(?:minutes?|hours?|days?|nights?|weeks?|months?|years?)\b`,
  String.raw`[${NUMERALS}]\s*(?:個|个)?(?:[年月日天週周]|星期|禮拜|礼拜|小[時时])`,
  String.raw`\b\d+(?:\.\d+)?\s*(?:ml|cl|l|oz|g|kg|cm|inch(?:es)?|毫升|克|安士|吋|寸|مل|جم)(?!\p{L})`,
  String.raw`\+?\d{2,}(?:[ -]\d{2,})+|\d{7,}`,
)
const CONDITIONS = [
  String.raw`\b(?:until|till|from|before|after|during|weekends?|(?:mon|tues|wednes|thurs|fri|satur|sun)days?|${MONTHS})\b`,
  String.raw`[早午晚]市|星期[一二三四五六日]?|[至到](?=\s*(?:\d|星期|[早午晚]))|[起直止由限期逢]|حتى|${ARABIC_MONTHS}`,
]
const conditions = anyOf(
  ...CONDITIONS,
  String.raw`\b(?:students?|seniors?|members?|kids|children|take-?away|dine[- ]in|delivery|card|app)\b`,
  '[學学]生|[長长]者|[會会][員员]|[憑凭]|外[賣卖]|堂食|自取|小童|طلاب|طالب|للأعضاء|توصيل',
)
const EVERYTHING = [
  String.raw`\b(?:everything|all)\b|全部|全[場场線线]|所有|[樣样][樣样]|一律|[統统]一`,
  'كل شيء?|الكل|جميع|للكل',
]
const everything = anyOf(...EVERYTHING)
/** Around an amount, they name no item. */
const saysNothing = anyOf(
  ...CONDITIONS,
  ...EVERYTHING,
  String.raw`\b(?:now|only|just|new|special|prices?|each|every|items?|dish(?:es)?|per|for|at|is|are|it|to|the|an?|and|or|on|day|time|week|today|tonight|bowl|cup|plate|piece|make|change[ds]?|please|our|set|try|should)\b`,
  String.raw`[${NUMERALS}]*[${THINGS}]|而家|都[係是]|改[為为做成]?|[賣卖收將将]|[現现在要需售特優优惠價价錢钱格新每各均全部半今天日晚減减加同和至到係是]`,
  String.raw`الآن|فقط|بسعر|السعر|سعر|الجديد|خاص|اليوم|(?<!\p{L})لكل|للطبق|(?<!\p{L})بـ?(?!\p{L})`,
)
/** Of whatever was named before, one kind costs this. */
const kinds = anyOf(
  String.raw`(?<!\p{L})(?:xl|[sml]|large|medium|regular|small|big|mini|half|hot|iced|cold|كبير|صغير|وسط|حار|ساخن|بارد)(?!\p{L})`,
  String.raw`(?<!\p{L})(?:特?[大中細细小凍冻熱热]|半)[${THINGS}裝装]?(?!\p{L})|\d+\s*(?:oz|ml|安士|毫升|吋|分[鐘钟]|min)|堂食|外[賣卖]`,
)
/** Several at once or a set: what one item costs alone stays as it is. */
const offersBefore = anyOf(
  String.raw`[+＋]|\b(?:any(?! ?(?:time|day|size))|both|pair|second|set(?! ?${NAME})|combo|add|extra|spend|over|above|buy (?:one|two|any|\d+)|buy .+ get)\b`,
  String.raw`\b(?:two|three|four|(?!1\b)\d+) (?:${NAME}|bowls|cups|plates|people|persons)|(?<!(?:\p{L}|${NAME})\s*)(?:[兩两二三四五六]|(?!1\D)\d+)\s*[${THINGS}]`,
  String.raw`第[二2]|任[選选揀]|套餐|[加滿满]\s*$|(?!1\b)\d+ for\s*$|${NAME}\s*加(?![到至底價价咗])|[買买](?:[一二兩两\d]|.*送)`,
  String.raw`${NAME}\s*(?:with|[跟&配連连]|مع)[^,，]*${NAME}`,
  'أي (?:اثن|ثلاث|\\d)|الثاني|وجبة|(?:كوب|طبق)(?:ان|ين)',
)
const offersAfter = new RegExp(
  String.raw`^\s*(?:voucher|coupon|credit|[現现]金券|[優优]惠券|券|for (?:both|two|three|four|(?!1\b)\d+)\b|(?:[兩两二三四五六]|(?!1\D)\d+)\s*[${THINGS}])`,
  'iu',
)

const CALLED = String.raw`(?:[\s:：·–-]|now|only|just|at|is|are|for|today|都?[係是]|只[需售要]|[現现]售|特[價价]|每?[${THINGS}]|各|فقط|بـ?)*`
const SIZE = String.raw`(?<!\p{L})(?:[sml](?!\p{L})|特?[大中細细小凍冻熱热][${THINGS}]?)`
const GOES_ON = String.raw`\s*(?:$|\p{P}|${NAME}|${SIZE}|(?:and|or|until|till|before|after|only|now|today|from|to|each|per)\b|下午|[至到起直只每和同與与跟限逢]|حتى|فقط|و)`
const withCurrency = new RegExp(
  String.raw`(?:${CURRENCY})\s*${RANGE}|(?<![連连]中)(?:${RANGE}|[${NUMERALS}]+)${CURRENCY_AFTER}`,
  'giu',
)
const besideName = new RegExp(
  String.raw`(?<=(?:${NAME}|${SIZE})${CALLED})${NUMBER}(?=${GOES_ON})|(?<=\p{L}\s+)${NUMBER}(?=\s*(?:and|or|[&,，同和及跟])\s*${NAME})`,
  'giu',
)
/** Other things are counted, too, so these are looked for where a sentence has no other price. */
const atEnd = new RegExp(
  String.raw`(?<=^\P{L}*|\p{L}[\s:：·–-]+|${NAME}[^\d]*)${NUMBER}(?=[^\p{L}\d]*$)|(?<=^[^\p{L}]*)(?:free|免[費费]|مجان\p{L}*)(?=\P{L}*$)`,
  'giu',
)

const named = new RegExp(String.raw`(?:${NAME}|^[\s,，、;；/／]*)${CALLED}$`, 'iu')
const naming = new RegExp(String.raw`^${CALLED}${NAME}`, 'iu')
const listed = new RegExp(
  String.raw`(?:${NAME}|^[^\d\ue000-\uf8ff]*\p{L}|^[\s,，、;；/／]*)[\s:：·–-]*$`,
  'iu',
)

const added = new RegExp(String.raw`(?:[配跟連连+＋]|加\p{L}{0,3}|\bwith(?: an?)?|مع)\s*${NAME}`, 'iu')

/** Nothing else stands between the name and the price, so there is no doubt whose it is. */
export const isBesideName = (before: string, after: string, hasCurrency: boolean) =>
  !added.test(before) &&
  (hasCurrency
    ? named.test(before.replace(kinds, ' ')) || naming.test(after)
    : listed.test(before.replace(kinds, ' ')) && /^\s*(?:$|[,，、;；/／&])/.test(after))

/** Where the prices stand that are asked today. */
export function findPrices(sentence: string): { start: number; end: number }[] {
  const current = blank(sentence, otherAmounts)
  const certain = [...current.matchAll(withCurrency)]
  const rest = blank(blank(current, withCurrency, '¤'), otherNumbers)
  const beside = [...certain, ...rest.matchAll(besideName)]
  const found = beside.length > 0 ? beside : [...rest.matchAll(atEnd)]
  return found
    .map(({ index, 0: { length } }) => ({ start: index, end: index + length }))
    .sort((one, other) => one.start - other.start)
}

export const isForSeveral = (before: string, after: string) =>
  before.replace(otherNumbers, ' ').search(offersBefore) >= 0 ||
  offersAfter.test(after.replace(otherNumbers, ''))

/** It says when the price holds, or for whom. */
export const hasCondition = (beside: string) =>
  [conditions, otherNumbers].some((words) => beside.replace(otherAmounts, ' ').search(words) >= 0)

export const isForEverything = (beside: string) => beside.search(everything) >= 0

/** The words beside a price that may name something. */
export const namingWords = (beside: string) =>
  beside
    .replace(kinds, ' ')
    .replace(otherNumbers, ' ')
    .replace(saysNothing, ' ')
    .match(/\p{L}+/gu) ?? []

export const kindIn = (beside: string) => (beside.match(kinds) ?? []).join(' ')
