import { expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { listStoreProducts } from './api'
import {
  addCategory,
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

it('takes a change for made when only its answer was lost', async () => {
  const lost = new ApiError('', { isTransportError: true })
  for (const call of [createStoreCategory, updateCategory, deleteCategory]) {
    vi.mocked(call).mockRejectedValue(lost)
  }
  const soups = { id: 5, storeId: 11, name: 'Soups' }
  const now = (...data: (typeof soups)[]) =>
    vi.mocked(listStoreCategories).mockResolvedValue({ code: 0, message: '', data })

  now(soups)
  expect(await addCategory(11, 'Soups')).toBe(5)
  await renameCategory({ ...soups, name: 'Stews' }, 'Soups')
  await expect(removeCategory(soups)).rejects.toBe(lost)
  now()
  await removeCategory(soups)
  await expect(addCategory(11, 'Soups')).rejects.toBe(lost)
  await expect(renameCategory(soups, 'Stews')).rejects.toBe(lost)
})

it('has no count where the service did not tell', async () => {
  vi.mocked(listStoreProducts).mockImplementation(async (_, { categoryId }) => {
    if (categoryId === 2) throw new Error()
    return { code: 0, message: '', data: { list: [], total: categoryId === 1 ? 0 : 9 } }
  })
  expect(Object.fromEntries(await countProductsByCategory(11, [0, 1, 2]))).toEqual({ 0: 9, 1: 0, 2: null })
})
