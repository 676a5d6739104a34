import { COUNT_ONLY, readTotal } from '@/core/api/readPages'
import { sendOrFind } from '@/core/async/applyChange'
import { inGroups } from '@/core/async/inGroups'
import { inWindowTurn } from '@/core/async/inWindowTurn'
import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import type { ApiRequestOptions } from '@/core/http/client'
import { isRefused } from '@/core/http/errors'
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

const silent = { silent: true }
/** For a merchant who has waited for another answer already. */
const look = { ...silent, timeout: 8000 }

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

// Each of these is silent: the sheet that the merchant looks at says what went wrong.

/** The service gives no id to a request for a category: it is told by its name. */
interface NewCategory extends Attempt {
  storeId: number
  name: string
}

/** What the open form has sent, until its outcome is known. Afterwards the list tells. */
let sent: NewCategory | null = null
const record = {
  read: () => sent,
  write(category: NewCategory) {
    sent = category
    return true
  },
  remove: () => void (sent = null),
}

/** Whoever opens the form anew begins another category. */
export const beginCategory = record.remove

/** Creates one category, however often its answer is lost and its name corrected, and gives its id. */
export function addCategory(storeId: number, name: string): Promise<number> {
  const find = async (wanted: NewCategory) =>
    (await readStoreCategories(wanted.storeId, look)).find((category) => category.name === wanted.name) ??
    null
  const creation = sendOnce<NewCategory, ProductCategory>({
    record,
    send: (category) =>
      sendOrFind(
        async () => (await createStoreCategory(category.storeId, category.name, silent)).data,
        () => find(category),
      ),
    find,
    hasNoId: true,
    isRefusal: isRefused,
  })
  return inWindowTurn('new-category', async (noteLost) => {
    const outcome = await creation.submit({ storeId, name })
    if (outcome.kind === 'unknown') noteLost()
    if (outcome.kind !== 'done') throw outcome.error
    if (outcome.sent.name !== name) await renameCategory(outcome.answer, name)
    return outcome.answer.id
  })
}

export async function renameCategory(
  { id, storeId, sortOrder = 0 }: ProductCategory,
  name: string,
): Promise<void> {
  const isRenamed = (category: ProductCategory) => category.id === id && category.name === name
  await sendOrFind<unknown>(
    () => updateCategory(id, { name, sortOrder }, silent),
    async () => (await readStoreCategories(storeId, silent)).some(isRenamed) || null,
  )
}

export async function removeCategory({ id, storeId }: ProductCategory): Promise<void> {
  await sendOrFind<unknown>(
    () => deleteCategory(id, silent),
    async () => (await readStoreCategories(storeId, silent)).every((category) => category.id !== id) || null,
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
