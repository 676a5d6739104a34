import { fillTemplate } from '../ads/filledTemplate'
import type { Ad } from '../ads/records'
import type { Medium } from '../media/records'
import { layouts } from '../templates/layouts'
import { dishNamed } from './products'
import { talkOf } from './talks'
import type { Work } from './work'

/** A creation on which nobody has worked yet. */
export const emptyDraft = {
  schemaVersion: 2,
  method: 'ai',
  mode: 'image',
  outputType: 'image',
  name: '',
  storeId: 0,
  scene: 'custom',
  theme: '',
  facts: '',
  timing: '',
  style: '',
  requirements: '',
  sellingPoints: '',
  products: [],
  items: [],
  itemsPerPage: 6,
  images: [],
  imageRoles: {},
  reference: '',
  characters: [],
  logo: '',
  showStoreName: true,
  imageFit: 'contain',
  renderMode: 'ai_compose',
  currency: 'HKD',
  language: 'zh-HK',
  ratio: '9:16',
  videoDuration: 5,
  generateAudio: false,
  videoResolution: '720p',
  refVideos: [],
  refAudios: [],
  template: null,
  messages: [],
  templateCharacterSelection: { templateKey: '', automaticKey: null },
  parentAdId: 0,
  revision: 1,
  ancestors: [],
}

const isWide = ({ poster }: Work) => poster.width > poster.height
export const ratioOf = (work: Work) => (isWide(work) ? '16:9' : '9:16')

const amountOf = (price: string) => Number(price.replace('HK$', ''))

const itemsOf = ({ poster }: Work) =>
  poster.items.map(({ name, price }, index) => ({
    key: `item-${index + 1}`,
    name,
    specification: '',
    category: '',
    image: '',
    description: '',
    showDescription: false,
    price: { mode: 'custom', amount: amountOf(price) as number | null, storeAmount: null as number | null },
  }))

/** A layout shows dishes of the shop, at the shop's prices. */
const dishesOf = (work: Work) =>
  itemsOf(work).map((item) => {
    const dish = dishNamed(item.name)
    const price = { mode: 'store', amount: null, storeAmount: item.price.amount }
    return dish ? { ...item, ...dish, price } : item
  })

function templateDataOf({ poster, storeId }: Work, items: ReturnType<typeof dishesOf>) {
  const slots = items.map((item, index) => ({
    productId: 'productId' in item ? item.productId : 0,
    imageIndex: 0,
    showFields: ['name'],
    snapshot: {
      name: item.name,
      imageUrl: item.image,
      displayLines: [item.name, poster.items[index]?.price ?? ''],
      priceMode: item.price.mode,
      priceAmount: item.price.amount ?? item.price.storeAmount,
    },
  }))
  return {
    version: 2,
    slots,
    style: 'auto',
    topLabel: poster.headline,
    bottomText: poster.line,
    storeId,
    showLogo: false,
    logoUrl: '',
    language: 'zh-HK',
    currency: 'HKD',
    imageFit: 'contain',
    genMode: 'ai_compose',
    imageModel: '',
    imageResolution: '2k',
    characterRefs: [],
  }
}

function lineageOf(work: Work, outputType: string) {
  const { earlierIds = [] } = work
  const ancestors = earlierIds.map((id, index) => ({
    id,
    revision: index + 1,
    ratio: ratioOf(work),
    outputType,
  }))
  return { parentAdId: earlierIds.at(-1) ?? 0, revision: earlierIds.length + 1, ancestors }
}

/** What the chat saved of a work. */
export function creationOf(work: Work, madeAt: number, isFilm = false): Partial<Ad> {
  return savedAs(work, isFilm, talkOf(work, isFilm, madeAt))
}

function savedAs(work: Work, isFilm: boolean, more: object): Partial<Ad> {
  const { name, storeId, poster } = work
  const outputType = isFilm ? 'video' : 'image'
  const creation = {
    ...emptyDraft,
    ...lineageOf(work, outputType),
    name,
    storeId,
    ratio: ratioOf(work),
    theme: poster.headline,
    facts: poster.line,
    items: itemsOf(work),
    mode: outputType,
    outputType,
    ...more,
  }
  return { contentData: { storeId, outputType, creation } }
}

export function layoutKeyOf(work: Work): string {
  const shape = isWide(work) ? 'horizontal' : 'vertical'
  const count = work.poster.items.length
  return `layout--${layouts.find((one) => one.shape === shape && one.productCount === count)?.number}`
}

/** What was saved of a work that fills a layout with as many places as there are things on the poster. */
export function filledLayoutOf(work: Work): Partial<Ad> {
  const key = layoutKeyOf(work)
  const templateId = Number(key.replace('layout--', ''))
  const items = dishesOf(work)
  const count = items.length
  const template = {
    key,
    kind: 'layout',
    name: `${count} 件商品版面`,
    style: 'auto',
    templateId,
    count,
    script: '',
  }
  const brand = { showStoreName: false, market: 'hk', safeInset: 5 }
  const filled = savedAs(work, false, { method: 'template', scene: 'product', template, items, ...brand })
  return { ...filled, templateId, templateKey: key, templateData: templateDataOf(work, items) }
}

/** The layout with the dishes in it, as the AI made it. */
export function layoutPictureOf(work: Work): Medium | undefined {
  const { headline, line } = work.poster
  const items = dishesOf(work).map(({ name, image }, index) => ({
    name,
    price: work.poster.items[index]?.price ?? '',
    photo: image,
  }))
  const brief = { lines: [headline, line], items, brand: '', photo: '', logo: '', character: '' }
  return fillTemplate(layoutKeyOf(work), brief, ratioOf(work), 'zh-HK')
}
