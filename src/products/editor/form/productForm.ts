import { isRecord } from '@/core/records'
import { trimmed } from '@/core/text/trimmed'
import { hasPrice, priceOf, type EnteredPrice } from '../../enteredPrice'
import {
  DETAILS,
  isPriceOnRequest,
  isText,
  productMediaList,
  readListField,
  type PricedPortion,
  type Product,
  type ProductPayload,
  type ProductSpecification,
} from '../../productRecord'

export interface EnteredPrices {
  price: EnteredPrice
  discountPrice: EnteredPrice
  memberPrice: EnteredPrice
}

/** One size of a dish while it is edited. */
export interface ProductPortion extends EnteredPrices {
  name: string
}

/** A product while it is edited: as it is saved, but for its prices. */
export interface ProductForm
  extends EnteredPrices, Omit<ProductPayload, keyof EnteredPrices | 'priceOnRequest' | 'portions'> {
  portions: ProductPortion[]
}

const TEXT_FIELDS = [
  'name',
  'nameForeign',
  'templateType',
  'description',
  ...DETAILS,
] as const satisfies (keyof ProductForm)[]

const LIST_FIELDS = [
  'features',
  'tags',
  'tasteTags',
  'colors',
  'sizes',
  'seasons',
  'skinTypes',
] as const satisfies (keyof ProductForm)[]

/** Its order is the one in which changes are named. */
export function emptyProductForm(storeId = 0, categoryId = 0): ProductForm {
  return {
    storeId,
    categoryId,
    name: '',
    nameForeign: '',
    templateType: 'general',
    description: '',
    price: '',
    discountPrice: '',
    memberPrice: '',
    portions: [],
    brand: '',
    specifications: [],
    features: [],
    tags: [],
    tasteTags: [],
    spicyLevel: 0,
    ingredients: '',
    cookingMethod: '',
    nutrition: '',
    targetAudience: '',
    model: '',
    warranty: '',
    colors: [],
    sizes: [],
    material: '',
    seasons: [],
    style: '',
    power: '',
    dimensions: '',
    weight: '',
    certifications: '',
    skinTypes: [],
    capacity: '',
    usage: '',
    furnitureMaterial: '',
    furnitureSize: '',
    assembly: '',
    media: [],
  }
}

function isSpecification(value: unknown): value is ProductSpecification {
  return isRecord(value) && isText(value.key) && isText(value.value)
}

/** Older ones lack some of the prices. */
function isPortion(value: unknown): value is Partial<PricedPortion> & { name: string } {
  return isRecord(value) && isText(value.name)
}

export function productToForm(product: Product): ProductForm {
  const form = emptyProductForm(product.storeId ?? 0, product.categoryId ?? 0)
  for (const field of TEXT_FIELDS) {
    const text = product[field]
    if (isText(text)) form[field] = text
  }
  for (const field of LIST_FIELDS) form[field] = readListField(product[field], isText)
  form.media = productMediaList(product)
  form.specifications = readListField(product.specifications, isSpecification).map((row) => ({ ...row }))
  form.portions = readListField(product.portions, isPortion).map((portion) => ({
    name: portion.name,
    price: portion.price ?? '',
    discountPrice: portion.discountPrice || '',
    memberPrice: portion.memberPrice || '',
  }))
  const hasNoPrice = isPriceOnRequest(product) && form.portions.length === 0
  form.price = hasNoPrice ? '' : (product.price ?? '')
  form.discountPrice = product.discountPrice || ''
  form.memberPrice = product.memberPrice || ''
  form.spicyLevel = product.spicyLevel ?? 0
  return form
}

/** Whether the dish is sold in several sizes, each with its own price. */
export function usesPortions({ templateType, portions }: ProductForm): boolean {
  return templateType === 'food' && portions.length > 0
}

/** Where a dish comes in several sizes, the first one's prices stand for the product. */
export function formToPayload(form: ProductForm, withPortions: boolean): ProductPayload {
  const portions = (withPortions ? form.portions : [])
    .filter(({ price }) => hasPrice(price))
    .map(({ name, price, discountPrice, memberPrice }) => ({
      name: name.trim(),
      price: priceOf(price),
      discountPrice: priceOf(discountPrice),
      memberPrice: priceOf(memberPrice),
    }))
  const priced = portions[0] ?? form
  const priceOnRequest = !hasPrice(priced.price)
  const payload: ProductPayload = {
    ...form,
    price: priceOnRequest ? null : priceOf(priced.price),
    priceOnRequest,
    discountPrice: priceOf(priced.discountPrice),
    memberPrice: priceOf(priced.memberPrice),
    portions,
    media: form.media.map(({ type, url }) => ({ type, url })),
  }
  for (const field of TEXT_FIELDS) payload[field] = trimmed(form[field])
  return payload
}

const PRODUCT_PRICE_GROUP = [
  'price',
  'priceOnRequest',
  'discountPrice',
  'memberPrice',
  'portions',
] as const satisfies (keyof ProductPayload)[]

type PriceField = (typeof PRODUCT_PRICE_GROUP)[number]
/** "price" stands for all that belongs to prices, which is only ever saved together. */
export type ChangedField = 'price' | Exclude<keyof ProductPayload, PriceField | 'storeId'>

const isPriceField = (field: keyof ProductPayload): field is PriceField =>
  (PRODUCT_PRICE_GROUP as readonly string[]).includes(field)

/** What was changed since `base`: prices and media first, the rest in the form's order. */
export function changedProductFields(
  form: ProductForm,
  withPortions: boolean,
  base: ProductForm,
): ChangedField[] {
  const now = formToPayload(form, withPortions)
  const before = formToPayload(base, usesPortions(base))
  const fields = Object.keys(now) as (keyof ProductPayload)[]
  const changed = fields.filter((field) => JSON.stringify(now[field]) !== JSON.stringify(before[field]))
  const others = changed.filter(
    (field): field is Exclude<ChangedField, 'price'> => !isPriceField(field) && field !== 'storeId',
  )
  return [
    ...(changed.some(isPriceField) ? (['price'] as const) : []),
    ...others.filter((field) => field === 'media'),
    ...others.filter((field) => field !== 'media'),
  ]
}

/** Only what was changed since `base`, so that a save leaves alone what somebody else changed. */
export function productPatch(
  form: ProductForm,
  withPortions: boolean,
  base: ProductForm,
): Partial<ProductPayload> {
  const payload = formToPayload(form, withPortions)
  const fields: (keyof ProductPayload)[] = changedProductFields(form, withPortions, base).flatMap((field) =>
    field === 'price' ? [...PRODUCT_PRICE_GROUP] : [field],
  )
  // Only food has sizes: the two must not part ways.
  if (fields.includes('portions') && payload.portions.length > 0) fields.push('templateType')
  return Object.fromEntries(fields.map((field) => [field, payload[field]]))
}
