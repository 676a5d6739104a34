import { LATER_HOLDS, SETTLED_HOLDS } from '../../src/creation/engine/request/settledHolds'
import { MEDIA } from '../core/answers'
import { fieldsOf, Fields } from '../core/body'
import { GREY_HAIR, type Figure } from '../media/artwork/characters'
import type { Poster } from '../media/artwork/poster'
import { themeOf } from '../media/artwork/themes'
import type { Ad } from './records'

const SIZES: Readonly<Record<string, readonly [number, number]>> = {
  '9:16': [1080, 1920],
  '16:9': [1920, 1080],
  '1:1': [1440, 1440],
  '3:4': [1080, 1440],
  '4:3': [1440, 1080],
  '21:9': [2520, 1080],
}

/** What an ad is to say, whichever way it was briefed. */
export interface Brief {
  brand: string
  lines: string[]
  items: { name: string; price: string; photo: string }[]
  /** Addresses of the logo and of whoever appears in it; empty for none. */
  logo: string
  character: string
  /** All that was settled, for its mood and colours. */
  words: string
  /** What was asked for since, the latest first. */
  later: string[]
  /** What the merchant said besides; it gives way where it differs. */
  wishes: string
  photo: string
  itemsPerPage: number
  count: number
}

const linesOf = (...texts: string[]) =>
  texts.flatMap((text) => text.split('\n')).filter((line) => line.trim())
const PRICE = /^(HK\$|US\$|¥|[A-Z]{3}) ?\d|^(Free|免費|免费|مجان)/

function itemOf(name: string, displayLines: readonly string[], photo: string) {
  return { name, price: displayLines.find((line) => PRICE.test(line)) ?? '', photo }
}

/** How many pictures the merchant asked for stands in the ad itself. */
function outputCount(ad: Ad): number {
  const creation = fieldsOf(ad.contentData).record('creation')
  const count = Number(creation.raw('outputCount'))
  return creation.raw('method') === 'ai' && count >= 2 && count <= 4 ? count : 1
}

export function readGenerationBrief(ad: Ad, request: Fields): Brief {
  const brand = request.words('storeName')
  const copy = linesOf(request.words('headline'), request.words('sellingPoints'))
  const overlay = linesOf(request.words('overlayText')).filter((line) => line !== brand)
  const [above = '', wishes = ''] = request.words('customText').split(SETTLED_HOLDS)
  const [settled = '', later = ''] = above.split(LATER_HOLDS)
  const itemsPerPage = Number(request.raw('itemsPerPage')) || 0
  const [pictures, roles] = [request.texts('imageUrls'), request.texts('imageRoles')]
  const pictureOf = (role: string) => pictures[roles.findIndex((one) => one.startsWith(role))] ?? ''
  return {
    brand,
    lines: copy.length > 0 ? copy : overlay,
    items: request.records('products').map((item) => {
      const name = item.words('name')
      return itemOf(name, item.texts('displayLines'), pictureOf(`Product reference: ${name}`))
    }),
    logo: request.words('storeLogoUrl'),
    character: pictureOf('Character reference'),
    words: linesOf(settled, request.words('overlayText')).join(' '),
    later: linesOf(later).reverse(),
    wishes,
    photo: pictures.find((url) => url.startsWith(MEDIA) && !url.includes('characters')) ?? '',
    itemsPerPage,
    count: outputCount(ad),
  }
}

export function readTemplateBrief(ad: Ad, overridePrompt: string): Brief {
  const template = fieldsOf(ad.templateData)
  const slots = template.records('slots').map((slot) => slot.record('snapshot'))
  const lines = linesOf(overridePrompt, template.words('topLabel'), template.words('bottomText'))
  return {
    brand: '',
    lines,
    items: slots.map((item) =>
      itemOf(item.words('name'), item.texts('displayLines'), item.words('imageUrl')),
    ),
    logo: template.words('logoUrl'),
    character: template.records('characterRefs')[0]?.words('url') ?? '',
    words: lines.join(' '),
    later: [],
    wishes: '',
    photo: slots.map((slot) => slot.words('imageUrl')).find((url) => url.startsWith(MEDIA)) ?? '',
    itemsPerPage: 0,
    count: 1,
  }
}

const MOST_ROWS = 36

/** Long texts end after a whole word. */
function cut(text: string, length: number): string {
  const characters = [...text]
  if (characters.length <= length) return text
  return `${characters
    .slice(0, length)
    .join('')
    .replace(/\s+\S*$/, '')}…`
}

const OFFER = /\d ?[%％折]|free|half|送|半價|半价|مجان|نصف|احصل/i

/** Without prices of items, an ad shows its price or a short offer as a sign of its own. */
function signOf({ lines }: Brief): string {
  const [, ...terms] = lines
  const offer = terms.slice(1).find((line) => OFFER.test(line) && line.length <= 32)
  return terms.find((line) => PRICE.test(line) && line.length <= 12) ?? offer ?? ''
}

const SUM = /(?:\$|¥|[A-Z]{3}) ?\d|[\p{Nd}十一二三四五六七八九] ?(?:元|蚊|[A-Z]{3}\b|درهم|ريال|دينار)/u

/** What stands below the headline: the first line, and prices and offers in the merchant's own words. */
function termsOf({ lines, items }: Brief, sign: string): string {
  const terms = lines.slice(1).filter((line) => line !== sign && (items.length > 1 || !PRICE.test(line)))
  return terms.filter((line, place) => place === 0 || SUM.test(line) || OFFER.test(line)).join('\n')
}

/** The pictures that a brief becomes: one for each page of items, or as many variants as were asked for. */
export function postersOf(brief: Brief, ad: Ad, seed: number): Poster[] {
  const { items, itemsPerPage, count } = brief
  const pageSize = itemsPerPage > 0 ? itemsPerPage : Math.max(1, items.length)
  const pages = Math.max(1, Math.ceil(items.length / pageSize))
  const names = items.map(({ name }) => name).join(' ')
  const [width, height] = SIZES[ad.aspectRatio] ?? [1080, 1920]
  const headline = brief.lines[0] ?? (names || ad.name)
  return Array.from({ length: pages > 1 ? pages : count }, (_, index) => {
    const shown = pages > 1 ? items.slice(index * pageSize, (index + 1) * pageSize) : items
    const variant = seed + (pages > 1 ? 0 : index)
    const sign = shown.length > 1 || shown[0]?.price ? '' : signOf(brief)
    return {
      width,
      height,
      ...themeOf(headline, [...brief.later, `${names} ${brief.words}`, brief.wishes], variant),
      brand: cut(brief.brand, 40),
      headline: cut(headline, 80),
      line: cut(termsOf(brief, sign), 160),
      items:
        shown.length > 1
          ? shown.slice(0, MOST_ROWS).map(({ name, price }) => ({ name, price }))
          : [{ name: shown[0]?.name ?? '', price: shown[0]?.price || sign }],
    }
  })
}

const KINDS: readonly (readonly [RegExp, Figure['kind']])[] = [
  [/cat|kitten|貓|猫|قط/i, 'cat'],
  [/panda|熊貓|熊猫|باندا/i, 'panda'],
  [/bear|dog|熊|狗|دب|كلب/i, 'bear'],
]
const CLOTHES = ['#e8483b', '#2a9d8a', '#2b49e6', '#6a4fc0', '#e08a1e'] as const
const GROUNDS = ['#ffd9a8', '#c9efe5', '#dbe6ff', '#e5dcfa', '#fff0bf'] as const

export function figureOf(words: string, seed: number): Figure {
  const variant = seed % CLOTHES.length
  return {
    kind: KINDS.find(([pattern]) => pattern.test(words))?.[1] ?? 'person',
    ground: GROUNDS[variant] ?? GROUNDS[0],
    clothes: CLOTHES[variant] ?? CLOTHES[0],
    apron: '#fff6e6',
    hair: /grey|gray|old|grand|婆|爺|爷|جد/i.test(words) ? GREY_HAIR : '#2b1d1a',
    hat: /chef|cook|廚|厨|طاه/i.test(words)
      ? 'chef'
      : ((['none', 'cap', 'chef'] as const)[seed % 3] ?? 'none'),
    holds: /tea|drink|coffee|茶|咖啡|شاي/i.test(words) ? 'cup' : 'bowl',
  }
}
