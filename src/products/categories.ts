import { COUNT_ONLY, readTotal } from '@/core/api/readPages'
import { inGroups } from '@/core/async/inGroups'
import type { ApiRequestOptions } from '@/core/http/client'
import { characterCount } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { listStoreProducts } from './api'
import {
  createStoreCategory,
  deleteCategory,
  listStoreCategories,
  updateCategory,
  type ProductCategory,
} from './categoryRecord'

export const CATEGORY_NAME_MAX = 24

/** Only what belongs to the store, whatever came. */
export async function readStoreCategories(
  storeId: number,
  options?: ApiRequestOptions,
): Promise<ProductCategory[]> {
  const { data } = await listStoreCategories(storeId, options)
  return data.filter((category) => category.storeId === storeId)
}

/** Names that look the same are the same, whichever width and case they were typed in. */
function foldCategoryName(name: string): string {
  return name
    .trim()
    .replace(/[\uff01-\uff5e]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replaceAll('\u3000', ' ')
    .toLowerCase()
}

/** The key of what is wrong with a name, or the empty text. A category may keep its own name. */
export function checkCategoryName(
  name: string,
  categories: readonly ProductCategory[],
  ownId = 0,
): 'prod.categoryRequired' | 'prod.categoryDuplicate' | '' {
  const length = characterCount(trimmed(name))
  if (length === 0 || length > CATEGORY_NAME_MAX) return 'prod.categoryRequired'
  const folded = foldCategoryName(name)
  const isTaken = categories.some((other) => other.id !== ownId && foldCategoryName(other.name) === folded)
  return isTaken ? 'prod.categoryDuplicate' : ''
}

/**
 * A change that failed counts all the same when the service shows it made: the answer to it, or to an earlier try, was
 * lost, or a colleague was faster.
 */
async function unlessMade<T>(
  failure: unknown,
  storeId: number,
  find: (categories: readonly ProductCategory[]) => T | undefined,
): Promise<T> {
  const made = await readStoreCategories(storeId, { silent: true }).then(find, () => undefined)
  if (!made) throw failure
  return made
}

// Each of these is silent: the sheet that the merchant looks at says what went wrong.

/** Gives the new category's id, or 0 when the service does not tell. */
export function addCategory(storeId: number, name: string): Promise<number> {
  return createStoreCategory(storeId, name, { silent: true }).then(
    ({ data }) => data?.id ?? 0,
    (failure) => unlessMade(failure, storeId, (now) => now.find((category) => category.name === name)?.id),
  )
}

export async function renameCategory(
  { id, storeId, sortOrder = 0 }: ProductCategory,
  name: string,
): Promise<void> {
  await updateCategory(id, { name, sortOrder }, { silent: true }).catch((failure) =>
    unlessMade(failure, storeId, (now) =>
      now.some((category) => category.id === id && category.name === name),
    ),
  )
}

export async function removeCategory({ id, storeId }: ProductCategory): Promise<void> {
  await deleteCategory(id, { silent: true }).catch((failure) =>
    unlessMade(failure, storeId, (now) => now.every((category) => category.id !== id)),
  )
}

/**
 * How many products each category has; 0 stands for the whole store. Null where the service did not tell. Once
 * `isWanted` says no, no further requests are sent.
 */
export async function countProductsByCategory(
  storeId: number,
  categoryIds: readonly number[],
  isWanted: () => boolean = () => true,
): Promise<Map<number, number | null>> {
  const counts = new Map<number, number | null>(categoryIds.map((id) => [id, null]))
  await inGroups(categoryIds, async (categoryId) => {
    if (!isWanted()) return
    counts.set(categoryId, await readTotal(listStoreProducts(storeId, { ...COUNT_ONLY, categoryId })))
  })
  return counts
}
