import { expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { listStoreProducts } from './api'
import {
  addCategory,
  beginCategory,
  checkCategoryName,
  countProductsByCategory,
  removeCategory,
  renameCategory,
} from './categories'
import { createStoreCategory, deleteCategory, listStoreCategories, updateCategory } from './categoryRecord'

vi.mock('./api')
vi.mock('./categoryRecord')

const categories = ['Shop Ａ', 'soup'].map((name, index) => ({ id: index + 1, storeId: 11, name }))

it.each([
  ['a new name', 'Drinks', 0, ''],
  ['24 emoji', '🍜'.repeat(24), 0, ''],
  ['25 emoji', '🍜'.repeat(25), 0, 'prod.categoryRequired'],
  ['blanks', '  ', 0, 'prod.categoryRequired'],
  ['the same in full width', 'ＳＯＵＰ', 0, 'prod.categoryDuplicate'],
  ['the same with a wide blank', 'shop　a', 0, 'prod.categoryDuplicate'],
  ['its own name in capitals', 'SOUP', 2, ''],
])('checks %s of a category', (_, name, ownId, problem) => {
  expect(checkCategoryName(name, categories, ownId)).toBe(problem)
})

const lost = new ApiError('', { isTransportError: true })
const soups = { id: 5, storeId: 11, name: 'Soups' }
const answer = <T>(data: T) => ({ code: 0, message: '', data })

it.each<[string, () => Promise<unknown>, (typeof soups)[]]>([
  ['another name', () => renameCategory({ ...soups, name: 'Stews' }, 'Soups'), [soups]],
  ['a deletion', () => removeCategory(soups), []],
  ['a new category', () => addCategory(11, 'Soups'), [soups]],
])('counts %s whose answer was lost as soon as the list shows it', async (_, change, after) => {
  vi.useFakeTimers()
  for (const call of [createStoreCategory, updateCategory, deleteCategory]) {
    vi.mocked(call).mockReset().mockRejectedValue(lost)
  }
  const before = { ...soups, name: 'Stews' }
  vi.mocked(listStoreCategories)
    .mockResolvedValueOnce(answer([before]))
    .mockResolvedValue(answer(after))
  const changing = change()
  await vi.advanceTimersByTimeAsync(3000)
  await changing
  vi.useRealTimers()
})

it('makes one category when the answer and the list are lost and its name is then corrected', async () => {
  vi.useFakeTimers()
  vi.mocked(createStoreCategory).mockReset().mockRejectedValue(lost)
  vi.mocked(updateCategory).mockReset().mockResolvedValue(answer(null))
  vi.mocked(listStoreCategories).mockReset().mockRejectedValue(lost)
  beginCategory()
  const first = addCategory(11, 'Soup').catch((error) => error)
  await vi.advanceTimersByTimeAsync(3000)
  expect(await first).toBe(lost)

  vi.mocked(listStoreCategories).mockResolvedValue(answer([{ ...soups, name: 'Soup' }]))
  const second = addCategory(11, 'Soups')
  await vi.advanceTimersByTimeAsync(5000)
  expect(await second).toBe(5)
  expect(createStoreCategory).toHaveBeenCalledTimes(1)
  expect(updateCategory).toHaveBeenCalledWith(5, { name: 'Soups', sortOrder: 0 }, { silent: true })
  vi.useRealTimers()
})

it('has no count where the service did not tell', async () => {
  vi.mocked(listStoreProducts).mockImplementation(async (_, { categoryId }) => {
    if (categoryId === 2) throw new Error()
    return { code: 0, message: '', data: { list: [], total: categoryId === 1 ? 0 : 9 } }
  })
  expect(Object.fromEntries(await countProductsByCategory(11, [0, 1, 2]))).toEqual({ 0: 9, 1: 0, 2: null })
})
