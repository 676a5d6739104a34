import { characterCount } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { hasPrice, isValidPrice, priceOf } from '../../enteredPrice'
import { PRODUCT_MEDIA_MAX } from '../media/mediaFiles'
import type { EnteredPrices, ProductForm, ProductPortion } from './productForm'

const NAME_MAX = 100
const DESCRIPTION_MAX = 2000

/** Each is the key of its text. */
export type ProductProblem =
  | 'prod.mediaRequired'
  | 'prod.storeRequired'
  | 'prod.nameRequired'
  | 'prod.descriptionTooLong'
  | 'prod.priceInvalid'
  | 'prod.discountInvalid'
  | 'prod.portionRequired'

/** By the field where it is shown. */
export type ProductProblems = Partial<
  Record<
    'media' | 'store' | 'name' | 'description' | 'portions' | 'price' | 'discountPrice' | 'memberPrice',
    ProductProblem
  >
>

const isDiscountTooHigh = ({ price, discountPrice }: EnteredPrices) =>
  priceOf(discountPrice) > 0 && priceOf(discountPrice) >= priceOf(price)

function isIncomplete({ name, price, discountPrice, memberPrice }: ProductPortion): boolean {
  return hasPrice(price) ? name.trim() === '' : hasPrice(discountPrice) || hasPrice(memberPrice)
}

function portionsProblem(portions: readonly ProductPortion[]): ProductProblem | undefined {
  const prices = portions.flatMap(({ price, discountPrice, memberPrice }) => [
    price,
    discountPrice,
    memberPrice,
  ])
  if (!prices.every(isValidPrice)) return 'prod.priceInvalid'
  const isAnyComplete = portions.some(({ name, price }) => hasPrice(price) && name.trim() !== '')
  if (!isAnyComplete || portions.some(isIncomplete)) return 'prod.portionRequired'
  return portions.some(isDiscountTooHigh) ? 'prod.discountInvalid' : undefined
}

function priceProblems(form: ProductForm): ProductProblems {
  const problems: ProductProblems = {}
  for (const field of ['price', 'discountPrice', 'memberPrice'] as const) {
    if (!isValidPrice(form[field])) problems[field] = 'prod.priceInvalid'
  }
  if (!problems.discountPrice && isDiscountTooHigh(form)) problems.discountPrice = 'prod.discountInvalid'
  return problems
}

/** Empty when the product can be saved. */
export function validateProductForm(form: ProductForm, withPortions: boolean): ProductProblems {
  const problems: ProductProblems = {}
  if (form.media.length === 0 || form.media.length > PRODUCT_MEDIA_MAX) problems.media = 'prod.mediaRequired'
  if (!form.storeId) problems.store = 'prod.storeRequired'
  const name = trimmed(form.name)
  if (name === '' || name.length > NAME_MAX) problems.name = 'prod.nameRequired'
  if (characterCount(form.description) > DESCRIPTION_MAX) problems.description = 'prod.descriptionTooLong'
  if (!withPortions) return { ...problems, ...priceProblems(form) }
  const portions = portionsProblem(form.portions)
  return portions ? { ...problems, portions } : problems
}
