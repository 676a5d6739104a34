import { expect, it } from 'vitest'
import type { Product } from '../productRecord'
import { copiedForm } from './editorRules'
import { emptyProductForm } from './form/productForm'

const tea: Product = { id: 5, storeId: 11, categoryId: 3, name: 'Tea', price: 22 }
const drinks = { id: 3, storeId: 11, name: 'Drinks' }

it.each([
  ['takes over the category of its own store', emptyProductForm(11), [drinks], 3],
  ['keeps the category that was chosen', emptyProductForm(11, 4), [drinks], 4],
  ['has no category that was deleted', emptyProductForm(11), [], 0],
  ['has none of another store', emptyProductForm(12), [drinks], 0],
])('a copy of a product %s', (_, form, categories, categoryId) => {
  const { storeId } = form
  expect(copiedForm(tea, form, categories)).toMatchObject({ storeId, categoryId, name: 'Tea', price: 22 })
})
