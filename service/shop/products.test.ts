import { expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
import type { ProductCategory } from '@/products/categoryRecord'
import { emptyProductForm, formToPayload, type ProductForm } from '@/products/editor/form/productForm'
import type { Product } from '@/products/productRecord'
import { startService } from '../testCalls'

const ROAD = '/stores/11'
const photo = { type: 'image', url: 'https://media.example.com/tofu.jpg' } as const

/** As the app sends it. */
function tofu(entered: Partial<ProductForm> = {}) {
  const form = { ...emptyProductForm(11), name: 'Tofu', media: [photo], ...entered }
  return formToPayload(form, form.portions.length > 0)
}

async function shop() {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  return <T>(request: string, body?: object) => phone.call<T>(request, body, accessToken)
}

it('lists the products of a store by category and name', async () => {
  const call = await shop()
  const [noodles] = (await call<ProductCategory[]>(`GET ${ROAD}/categories`)).data
  const found = await call<PagedList<Product>>(`GET ${ROAD}/products?categoryId=${noodles?.id}&keyword=牛`)
  expect(found.data).toMatchObject({
    total: 2,
    list: [
      {
        name: '招牌牛肉麵',
        category: { name: '麵食' },
        store: { name: 'Nathan Road' },
        videos: [expect.any(String)],
      },
      { name: '牛腩麵', images: [expect.any(String)] },
    ],
  })
})

it('gives a product back as it was sent', async () => {
  const call = await shop()
  const portion = { name: 'Small', price: '12.5', discountPrice: '', memberPrice: '11' }
  const sent = tofu({ templateType: 'food', categoryId: 351, portions: [portion], tags: ['new'] })
  const { id } = (await call<Product>('POST /products', sent)).data
  expect((await call(`GET /products/${id}`)).data).toMatchObject(sent)
})

it('refuses a product that is not as it must be, and names the field', async () => {
  const call = await shop()
  const priced = { price: 50, priceOnRequest: false }
  const small = { name: 'Small', price: 50, discountPrice: 0, memberPrice: 0 }
  const wrong: [field: string, sent: object][] = [
    ['price', { ...priced, price: '50' }],
    ['price', { ...priced, price: 50.005 }],
    ['price', { ...priced, price: 100_000_000 }],
    ['priceOnRequest', { priceOnRequest: false }],
    ['discountPrice', { ...priced, discountPrice: 50 }],
    ['templateType', { ...priced, portions: [small] }],
    ['price', { ...priced, price: 48, templateType: 'food', portions: [small] }],
    ['portions.0.memberPrice', { ...priced, portions: [{ ...small, memberPrice: undefined }] }],
    ['templateType', { templateType: 'drinks' }],
    ['sizes.1', { sizes: ['M', 42] }],
    ['media.0.url', { media: [{ ...photo, url: 'blob:http://127.0.0.1/1' }] }],
    ['media.0.width', { media: [{ ...photo, width: 800 }] }],
    ['media', { media: Array.from({ length: 7 }, () => photo) }],
    ['name', { name: ' ' }],
    ['colour', { colour: 'white' }],
    ['brand', { brand: undefined }],
    ['categoryId', { categoryId: 361 }],
  ]
  for (const [field, sent] of wrong) {
    expect(await call('POST /products', { ...tofu(), ...sent })).toMatchObject({ code: 400, data: { field } })
  }
  expect(await call('PUT /products/301', { price: 54 })).toMatchObject({ data: { field: 'priceOnRequest' } })
  expect(await call('PUT /products/301', { storeId: 12 })).toMatchObject({ data: { field: 'storeId' } })
})

it('saves only over the version that was edited', async () => {
  const call = await shop()
  const { updatedAt } = (await call<Product>('GET /products/301')).data
  expect(await call('PUT /products/301', { brand: 'Mei', expectedUpdatedAt: updatedAt })).toMatchObject({
    data: { brand: 'Mei', name: '招牌牛肉麵' },
  })
  expect(await call('PUT /products/301', { brand: 'Lin', expectedUpdatedAt: updatedAt })).toMatchObject({
    code: 409,
    data: { reason: 'product_conflict', product: { id: 301, brand: 'Mei' } },
  })
  await call('DELETE /products/301')
  expect(await call('GET /products/301')).toMatchObject({ code: 404, data: { reason: 'product_not_found' } })
})

it('refuses a second category of the same name, and to delete one that has products', async () => {
  const call = await shop()
  expect(await call(`POST ${ROAD}/categories`, { name: '飲品' })).toMatchObject({ code: 409 })
  const { id } = (await call<ProductCategory>(`POST ${ROAD}/categories`, { name: 'Soups' })).data
  await call('PUT /products/301', { categoryId: id })
  expect(await call(`DELETE /categories/${id}`)).toMatchObject({ code: 409 })
  await call('PUT /products/301', { categoryId: 0 })
  expect(await call(`DELETE /categories/${id}`)).toMatchObject({ code: 0 })
})
