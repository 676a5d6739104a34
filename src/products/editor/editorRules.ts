import type { ProductCategory } from '../categoryRecord'
import type { Product, ProductPayload } from '../productRecord'
import { formToPayload, productToForm, usesPortions, type ProductForm } from './form/productForm'
import { validateProductForm, type ProductProblem } from './form/productProblems'

/** In the order in which they stand on the page. */
export const FIELD_ORDER = [
  'media',
  'store',
  'name',
  'category',
  'description',
  'price',
  'discountPrice',
  'memberPrice',
  'portions',
] as const
export type EditorField = (typeof FIELD_ORDER)[number]
/** By field, the name of each problem's text in "prod". */
export type EditorProblems = Partial<
  Record<EditorField, ProductProblem | 'prod.storeUnavailable' | 'prod.categoryUnavailable'>
>

export function editorProblems(
  form: ProductForm,
  withPortions: boolean,
  known: { storeIds: readonly number[]; categories: readonly ProductCategory[] },
  mayLackMedia = false,
): EditorProblems {
  const problems: EditorProblems = validateProductForm(form, withPortions)
  if (!known.storeIds.includes(form.storeId))
    problems.store = form.storeId ? 'prod.storeUnavailable' : 'prod.storeRequired'
  else if (form.categoryId !== 0 && !known.categories.some(({ id }) => id === form.categoryId))
    problems.category = 'prod.categoryUnavailable'
  if (mayLackMedia && form.media.length === 0) delete problems.media
  return problems
}

/** Whether the service stored what it was sent. What was not sent may be anything. */
export function isStoredAsSent(sent: Partial<ProductPayload>, stored: Product): boolean {
  const form = productToForm(stored)
  const payload = formToPayload(form, usesPortions(form))
  return (Object.keys(sent) as (keyof ProductPayload)[]).every(
    (field) => JSON.stringify(sent[field]) === JSON.stringify(payload[field]),
  )
}

/** Everything of another product, except the place that was already chosen for this one. */
export function copiedForm(
  product: Product,
  { storeId, categoryId }: ProductForm,
  categories: readonly ProductCategory[],
): ProductForm {
  const copy = productToForm(product)
  const isItsCategoryHere =
    copy.storeId === storeId && categories.some((category) => category.id === copy.categoryId)
  return { ...copy, storeId, categoryId: categoryId || (isItsCategoryHere ? copy.categoryId : 0) }
}
