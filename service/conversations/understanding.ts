import type { Hono } from 'hono'
import type { SemanticRequest } from '@/chat/semantic/semanticRequest'
import type { SemanticAnswer, SemanticStatus } from '@/chat/semantic/understanding'
import { plainDigits } from '../../src/core/text/digits'
import { aiConsentOf } from '../account/consents'
import { done, localeOf, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { semanticRequest } from './semanticChecks'
import { styleIdeas, themeIdeas } from './ideas'

type Patch = Partial<Record<string, string>>

const scenes: readonly (readonly [string, RegExp])[] = [
  ['menu', /\bmenu|price list|餐牌|菜[單单]|[價价]目表|قائمة/i],
  [
    'notice',
    /\bnotice|announcement|opening hours|closed|營業時間|营业时间|休息|通知|公布消息|发布消息|إشعار|إعلان خبر|ساعات العمل|مغلق/i,
  ],
  [
    'holiday',
    /christmas|new year|mid-autumn|easter|ramadan|\beid\b|聖誕|圣诞|新年|春節|春节|中秋|رمضان|عيد/i,
  ],
  ['launch', /\bnew\b|launch|新品|新推出|上市|開張|开张|جديد|إطلاق|افتتاح/i],
  ['promotion', /offer|sale|discount|\bdeal|% ?off|half price|優惠|优惠|促[銷销]|特[價价]|折|عرض|تخفيض|خصم/i],
]

const asksForIdeas =
  /\bideas?\b|suggest|recommend|inspir|主意|建[議议]|推[薦荐]|想法|靈感|灵感|諗|اقتر[اح]|فكرة|أفكار/i
const hidesPrices =
  /(?:no|hide|without).{0,10}prices?|(?:不要|隱藏|隐藏|唔好|不[顯显]示).{0,4}[價价]|(?:بدون|دون).{0,6}(?:سعر|أسعار)/i
const hidesDates =
  /(?:no|hide|without|don['’]?t show).{0,12}(?:date|time)|(?:不要|不展示|唔好|唔使).{0,6}(?:日期|時間|时间)|(?:بدون|دون).{0,6}(?:تاريخ|وقت)/i
const times =
  /\b(?:until|till|from|this|next|every|on) (?:\d|mon|tue|wed|thu|fri|sat|sun|week|month|jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec|the)|\d{1,2} ?月|星期|周[一二三四五六日末]|週|[至到][^ ]{0,6}(?:日|号|號|底)|(?:حتى|من يوم|هذا الأسبوع|نهاية)/i
const prices =
  /(?:HK\$|US\$|[$¥￥]) ?\d|\d ?(?:HKD|元|蚊|塊|块|ريال|درهم|دولار)|\bfor (?:\d|one\b)|\bfree\b|\d ?[%٪折]|[一二三四五六七八九]折|half price|buy .+ get|[買买].+送|半[價价]|免[費费]|^[改加再]?送(?![貨货餐])|مجان|نصف السعر|بـ? ?\d/i
const looks =
  /\b(?:red|blue|green|gold|yellow|pink|black|white|retro|modern|minimal|warm|bright|cute|style)\b|[紅红藍蓝綠绿金黃黄黑白粉]色|復古|复古|簡約|简约|風格|风格|أحمر|حمراء|أزرق|أخضر|ذهبي|أبيض|أسود|أسلوب|بسيط/i

const greets = /greet|wish|bless|祝[福賀贺]|تهنئة|معايدة/i

const becomes = '(?:to|into|[:：]|[改換换變变](?:[為为成做到]|成為|成为)?|إلى|ليصبح)'
/** "Change the price of the wontons to HK$35": of what, and the new words for it. */
const replacements = Object.entries({
  priceText: 'prices?|[價价][錢钱格]|سعر',
  timing: 'dates?|times?|日期|[時时][間间]|تاريخ|موعد|وقت',
  content: 'texts?|copy|文字|文案|[內内]容|نص',
  theme: 'headline|title|theme|[標标][題题]|主[題题]|عنوان',
  style: 'style|colou?rs?|[風风]格|[顏颜]色|أسلوب|لون',
}).map(([field, names]) => {
  const before = String.raw`(?:^[請请把將将]*((?![請请把將将])\p{Script=Han}+?)的?)?`
  const after = '(?: (?:of|for) (?:the |our )?(.+?))?'
  return [field, new RegExp(`${before}(?:${names})${after}\\s*${becomes}\\s*(.+)$`, 'iu')] as const
})

function replacementIn(piece: string): readonly [field: string, words: string] | null {
  for (const [field, form] of replacements) {
    const [, before = '', after = '', words] = form.exec(piece) ?? []
    if (words) return [field, [before || after, words].filter(Boolean).join(' ')]
  }
  return null
}

/** Leads over to what is meant: "no, HK$40", "also free delivery". */
const leadsOver = /^(?:also|and|plus) |^(?:另外|[還还]有|仲有)|^(?:no|唔係|不是|لا)$/i
/** What was said last is put right: "make it 30% off". */
const corrects = /^(?:please )?(?:make it|change it to)\s+|^(?:改[做為为成]?|[換换]成)(?=.)|^اجعله /i
const callsOff =
  /^(?:please )?(?:cancel|remove|take out|no(?: more)?)\s+(?:the )?|^(?:取消|刪除|删除|去掉|不要|唔要)|^احذف /i

const share = /[\d٠-٩]+ ?[%٪]|[\d.]+ ?折|[一二三四五六七八九]+折/
const amount = /(?:[A-Z]*[$¥￥] ?)?[\d٠-٩][\d٠-٩,.]*(?! ?[\d%٪折])/

/** The last offer of this kind is put right: its figure, or all of it where there is none. */
function corrected(offers: readonly string[], words: string): string[] {
  const figure = [share, amount].find((one) => one.test(words))
  const isAlike = (offer: string) => (figure ? figure.test(offer) : !share.test(offer) && !amount.test(offer))
  const last = offers.findLastIndex(isAlike)
  if (last < 0) return [...offers, words]
  const now = figure?.exec(words)?.[0] ?? ''
  return offers.map((offer, place) => (place !== last ? offer : figure ? offer.replace(figure, now) : words))
}

/** What is chosen in the output settings: no part of what the ad says. */
const output =
  /\b(?:a|short|second) (?:video|film|clip)\b|[條条段支].*(?:影片|短片|[視视][頻频])|فيديو (?:مدته|قصير|عن)|\b(?:landscape|vertical)\b|\bportrait\b(?! of)|[橫横直豎竖][向度版屏]|أفقي|عمودي|\b(?:with|no) (?:music|sound)\b|音[樂乐]|موسيقى/i
/** Of words that say what kind of ad it is to be, what the ad is about. */
const subject = /(?:about|of|for|關於|关于|介[紹绍]|عن) ?(.+)$/i
const withoutOutput = (piece: string) => (output.test(piece) ? (subject.exec(piece)?.[1] ?? '') : piece)

/** What an answer to the open question is, when no word says otherwise. */
const fields: Readonly<Partial<Record<string, string>>> = {
  content: 'content',
  style: 'style',
  timing: 'timing',
}

/** Sorts what a merchant writes by its words, piece by piece. */
function patchOf({ message, step, currentBrief }: SemanticRequest): Patch {
  const patch: Patch = {}
  const comma = /\p{Script=Han}/u.test(message) ? '，' : /\p{Script=Arabic}/u.test(message) ? '، ' : ', '
  const add = (field: string, piece: string) => {
    patch[field] = [patch[field], piece].filter(Boolean).join(field === 'priceText' ? '\n' : comma)
  }
  const isWhole = step === 'welcome' && currentBrief.scene !== ''
  const offers = currentBrief.priceMode === 'custom' ? currentBrief.priceText.split('\n') : []
  let standing = offers
  for (const part of message.split(/[,，。;；،\n]|\. /)) {
    const piece = withoutOutput(part.trim().replace(leadsOver, ''))
    if (!/[\p{L}\d]{2}|\p{Script=Han}/u.test(piece)) continue
    const gone = callsOff.test(piece) ? piece.replace(callsOff, '').toLowerCase() : ''
    const left = standing.filter((line) => !gone || !line.toLowerCase().includes(gone))
    if (left.length < standing.length) {
      standing = left
      continue
    }
    const replacement = replacementIn(piece)
    // "Change the price to HK$35", of nothing in particular.
    if (replacement?.[0] === 'priceText' && amount.exec(replacement[1])?.[0] === replacement[1])
      standing = corrected(standing, replacement[1])
    else if (replacement) add(...replacement)
    else if (hidesPrices.test(piece)) patch.priceMode = 'hidden'
    else if (hidesDates.test(piece)) patch.timing = ''
    else if (prices.test(plainDigits(piece))) {
      if (corrects.test(piece)) standing = corrected(standing, piece.replace(corrects, ''))
      else add('priceText', piece)
    } else if (times.test(piece)) add('timing', piece)
    else if (looks.test(piece)) add('style', piece)
    else if (!isWhole && step !== 'price')
      add(fields[step] ?? (currentBrief.theme && step !== 'theme' ? 'content' : 'theme'), piece)
  }
  if (patch.priceText || standing.length > offers.length) patch.priceMode = 'custom'
  if (patch.priceText || standing !== offers)
    patch.priceText = [...new Set([...standing, ...(patch.priceText ?? '').split('\n')])].join('\n').trim()
  const scene = scenes.find(([, words]) => words.test(message))?.[0] ?? (patch.priceText && 'promotion')
  const mayBeAsked = ['welcome', 'scene'].includes(step) || (step === 'price' && !patch.priceText)
  if (scene && !isWhole && mayBeAsked) patch.scene = scene
  if ((patch.scene ?? currentBrief.scene) === 'holiday' && (step === 'holidayMode' || patch.scene))
    patch.holidayMode = patch.priceText ? 'promotion' : greets.test(message) ? 'blessing' : ''
  if (patch.theme) patch.theme = [...patch.theme].slice(0, 60).join('')
  return patch
}

const says = (answer: Partial<SemanticAnswer>) => ({
  status: 'proposal',
  intent: 'change',
  patch: null,
  ...answer,
})

function ideasFor(c: Call, { step, currentBrief }: SemanticRequest) {
  const locale = localeOf(c)
  const isBeginning = step === 'welcome' || step === 'scene'
  return says({
    intent: 'consult',
    suggestions: isBeginning
      ? ['promotion', 'launch', 'product'].map((value) => ({ field: 'scene', value }))
      : themeIdeas[locale]
          .map((value) => ({ field: 'theme', value }))
          .filter(({ value }) => value !== currentBrief.theme),
    styleSuggestions: styleIdeas[locale],
  })
}

export function understandingRoutes(api: Hono<ServiceEnv>): void {
  api.get('/creator/semantic/status', (c) => {
    const enabled = c.get('world').features.understanding
    const status: SemanticStatus = { enabled, available: enabled, contract: 4 }
    return done(c, status)
  })

  api.post('/creator/semantic/understand', async (c) => {
    const request = (await readBody(c)).as<SemanticRequest>(semanticRequest)
    const consent = aiConsentOf(c)
    if (consent.state !== 'accepted') {
      refuse(403, 'aiConsentRequired', { reason: 'ai_consent_required', ...consent })
    }
    if (asksForIdeas.test(request.message)) return done(c, ideasFor(c, request))
    const patch = patchOf(request)
    if (Object.keys(patch).length > 0) return done(c, says({ patch }))
    const { step } = request
    return done(c, says({ intent: 'clarify', clarifyField: step === 'welcome' ? 'general' : step }))
  })
}
