import { expect, it, vi } from 'vitest'
import { listStoreProducts } from '@/core/api/products'
import { ApiError } from '@/core/http/errors'
import { checkCategoryName, clientErrorText, countProductsByCategory } from './categories'

vi.mock('@/core/api/products')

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

it('says what the service says about a refusal, and nothing of its breakdowns', () => {
  expect(clientErrorText(new ApiError('Taken', { code: 409, data: null }), 'Failed')).toBe('Taken')
  expect(clientErrorText(new ApiError('Broken', { code: 500, data: null }), 'Failed')).toBe('Failed')
})

it('has no count where the service did not tell', async () => {
  vi.mocked(listStoreProducts).mockImplementation(async (_, { categoryId }) => {
    if (categoryId === 2) throw new Error()
    return { code: 0, message: '', data: { list: [], total: categoryId === 1 ? 0 : 9 } }
  })
  expect(Object.fromEntries(await countProductsByCategory(11, [0, 1, 2]))).toEqual({ 0: 9, 1: 0, 2: null })
})
