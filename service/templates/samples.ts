import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import type { LocaleCode } from '@/core/messages/catalog'
import { composeCanvas } from '../canvas/compose'
import { MEDIA } from '../core/answers'
import { isGround } from '../media/artwork/grounds'
import type { Showcase } from '../media/artwork/showcase'
import { showcasePictures, type ShowcasePicture } from '../media/artwork/showcasePictures'
import type { Medium } from '../media/records'
import { canvases } from './canvases'
import { imageStyles } from './imageStyles'
import { layouts, type Layout } from './layouts'
import { menuStyles } from './menuStyles'
import { priceIn } from './prices'
import type { Sample, Shape } from './records'
import { videos } from './videos'
import { say } from './words'

/** Who looks at the templates: the sample ads speak their language and name prices in their currency. */
export interface Viewer {
  locale: LocaleCode
  currency: string
}

const SAMPLES: Readonly<Record<string, readonly { id: string; sample: Sample }[]>> = {
  image: imageStyles,
  menu: menuStyles,
  video: videos,
  canvas: canvases,
}
const SAMPLE =
  /^templates\/(image|menu|video|canvas|layout)\/([\w-]+)-(vertical|horizontal)\.([\w-]+)\.(\w+)\.png$/
const FILM = /^templates\/film\/(noodles|icedTea|shop|gift)-(landscape|portrait)\.mp4$/
const CUTOUT = /^templates\/cutout\/(\w+)\.png$/
const GROUND = /^templates\/ground\/(\w+)-(vertical|horizontal)\.png$/
/** Where the app itself looks for pictures of the styles that it knows. */
const KNOWN_STYLE = /^ad-style-demos\/v1\/(image|menu)\/([\w-]+)-(vertical|horizontal)\.jpg$/

export function sampleUrl(kind: string, id: string, shape: Shape, { locale, currency }: Viewer): string {
  return `${MEDIA}templates/${kind}/${id}-${shape}.${locale}.${currency}.png`
}

export function filmUrl(picture: string, shape: Shape): string {
  return `${MEDIA}templates/film/${picture}-${shape === 'vertical' ? 'portrait' : 'landscape'}.mp4`
}

function showcaseOf(sample: Sample, shape: Shape, viewer: Viewer, slots?: Layout['slots']): Showcase {
  const { locale, currency } = viewer
  const { look, headline, line, picture, price, goods } = sample
  const offers = goods
    ? goods.map((good) => ({
        name: good.name[locale],
        price: priceIn(good.price, currency),
        picture: good.picture,
      }))
    : picture
      ? [{ name: '', price: price === undefined ? '' : priceIn(price, currency), picture }]
      : []
  return { shape, look, headline: headline[locale], line: line[locale], offers, slots }
}

function sampleShowcase(kind: string, id: string, shape: Shape, viewer: Viewer): Showcase | undefined {
  if (kind === 'layout') {
    const layout = layouts.find(({ number }) => String(number) === id)
    return layout?.sample && showcaseOf(layout.sample, shape, viewer, layout.slots)
  }
  const template = SAMPLES[kind]?.find((one) => one.id === id)
  return template && showcaseOf(template.sample, shape, viewer)
}

const YOUR_SHOP = say('你的店名', '你的店名', 'Your shop', 'اسم متجرك')

/** What the canvas editor opens of a template. Its cover is the picture of the same. */
export function canvasDocument(
  { shapes, sample, productSlots }: (typeof canvases)[number],
  viewer: Viewer,
): CanvasDoc {
  const { locale, currency } = viewer
  const { look, headline, line, picture, price, goods } = sample
  return composeCanvas({
    shape: shapes[0] ?? 'vertical',
    ground: look,
    picture,
    headline: headline[locale],
    line: line[locale],
    storeName: YOUR_SHOP[locale],
    hasLogo: true,
    price: price === undefined ? '' : priceIn(price, currency),
    ...(productSlots > 1
      ? { places: goods?.map((good) => good.picture) }
      : {
          rows: goods?.map((good) => ({
            name: good.name[locale],
            price: priceIn(good.price, currency),
            picture: good.picture,
          })),
        }),
  })
}

const isPicture = (name: string): name is ShowcasePicture => Object.hasOwn(showcasePictures, name)

/** What the documents of canvases are put together from. */
function canvasPart(name: string): Medium | undefined {
  const [, picture = ''] = CUTOUT.exec(name) ?? []
  if (isPicture(picture)) return { kind: 'cutout', picture }
  const [, ground = '', shape] = GROUND.exec(name) ?? []
  return isGround(ground) ? { kind: 'ground', ground, shape: shape as Shape } : undefined
}

/** What a template makes of an ad: its look, and the places of its products where it has some. */
export function designOf(key: string): { sample?: Sample; slots?: Layout['slots'] } | undefined {
  const [kind = '', id = ''] = key.split('--')
  if (kind === 'layout') return layouts.find(({ number }) => String(number) === id)
  return SAMPLES[kind]?.find((template) => template.id === id)
}

export function filmOfTemplate(key: string) {
  return videos.find(({ number }) => key === `video--${number}`)?.film
}

const isLocale = (text: string): text is LocaleCode => ['zh-HK', 'zh-CN', 'en-US', 'ar'].includes(text)

/** The medium behind an address of a template. They are the same in every world and kept in none. */
export function templateMedium(name: string): Medium | undefined {
  const [, picture, filmShape] = FILM.exec(name) ?? []
  if (picture && filmShape) {
    return { kind: 'film', picture, shape: filmShape } as Extract<Medium, { kind: 'film' }>
  }
  const part = canvasPart(name)
  if (part) return part
  const known = KNOWN_STYLE.exec(name)
  const [, kind = '', id = '', shape, locale = 'zh-HK', currency = 'HKD'] = known ?? SAMPLE.exec(name) ?? []
  if (!shape || !isLocale(locale)) return undefined
  const canvas = kind === 'canvas' && canvases.find((template) => template.id === id)
  if (canvas) return { kind: 'canvas', document: canvasDocument(canvas, { locale, currency }) }
  const showcase = sampleShowcase(kind, id, shape as Shape, { locale, currency })
  return showcase && { kind: 'showcase', showcase }
}
