import type { PricedPortion, ProductPayload } from '@/products/productRecord'
import {
  address,
  anyOf,
  both,
  flag,
  having,
  listOf,
  oneOf,
  record,
  text,
  trimmed,
  whole,
  type Check,
} from '../core/checks'

export const MOST_MEDIA = 6

const DEAREST = 99_999_999.99

/** In the currency's main unit, with two decimals at most. */
const amount: Check = (value) =>
  typeof value === 'number' && value >= 0 && value <= DEAREST && Number(value.toFixed(2)) === value
    ? null
    : ''

const portion = {
  name: trimmed(),
  price: amount,
  discountPrice: amount,
  memberPrice: amount,
} satisfies Record<keyof PricedPortion, Check>

const prices = {
  price: anyOf(amount, oneOf(null)),
  priceOnRequest: flag,
  discountPrice: amount,
  memberPrice: amount,
  portions: listOf(record(portion)),
} satisfies Partial<Record<keyof ProductPayload, Check>>

const TYPES = 'general food retail service electronics clothing equipment beauty furniture'.split(' ')

const texts = listOf(text())

const fields = {
  storeId: whole(1),
  categoryId: whole(),
  name: trimmed(100),
  nameForeign: text(),
  templateType: oneOf(...TYPES),
  description: text({ max: 2000 }),
  ...prices,
  brand: text(),
  specifications: listOf(having({ key: text(), value: text() })),
  features: texts,
  tags: texts,
  tasteTags: texts,
  spicyLevel: whole(0, 5),
  ingredients: text(),
  cookingMethod: text(),
  nutrition: text(),
  targetAudience: text(),
  model: text(),
  warranty: text(),
  colors: texts,
  sizes: texts,
  material: text(),
  seasons: texts,
  style: text(),
  power: text(),
  dimensions: text(),
  weight: text(),
  certifications: text(),
  skinTypes: texts,
  capacity: text(),
  usage: text(),
  furnitureMaterial: text(),
  furnitureSize: text(),
  assembly: text(),
  media: listOf(record({ type: oneOf('image', 'video'), url: address }), MOST_MEDIA),
} satisfies Record<keyof ProductPayload, Check>

function problemAmongPrices(product: ProductPayload): string | null {
  const { templateType, price, priceOnRequest, portions } = product
  const [first] = portions
  if (priceOnRequest !== (price === null)) return 'priceOnRequest'
  if (first && templateType !== 'food') return 'templateType'
  if (first && first.price !== price) return 'price'
  const isDear = [product, ...portions].some(
    (one) => one.discountPrice && one.discountPrice >= (one.price ?? 0),
  )
  return isDear ? 'discountPrice' : null
}

/** Prices are saved together or not at all. Only food has portions, and the first one's price stands for the dish. */
const pricesThatAgree: Check = (value) => {
  const sent = value as ProductPayload
  const hasPrices = Object.keys(prices).some((field) => field in sent)
  return hasPrices ? (having(prices)(sent) ?? problemAmongPrices(sent)) : null
}

export type ProductChanges = Partial<ProductPayload> & { expectedUpdatedAt?: string }

export const newProduct = both(record(fields), pricesThatAgree)
export const productChanges = both(record({}, { ...fields, expectedUpdatedAt: text() }), pricesThatAgree)
