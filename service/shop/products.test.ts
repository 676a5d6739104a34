import { expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
import type { ProductCategory } from '@/products/productCategories'
import type { Product } from '@/products/productRecord'
import { startService } from '../testCalls'

const ROAD = '/stores/11'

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

it('makes one product of a request that is sent twice, and gives it back as it was sent', async () => {
  const call = await shop()
  const sent = { storeId: 11, name: 'Tofu', price: null, tags: ['new'], media: [{ type: 'image', url: 'a' }] }
  const [first, second] = [
    await call<Product>('POST /products', { ...sent, requestId: 'a' }),
    await call<Product>('POST /products', { ...sent, requestId: 'a' }),
  ]
  expect(second.data.id).toBe(first.data.id)
  expect((await call(`GET /products/${first.data.id}`)).data).toMatchObject(sent)
})

it('saves only over the version that was edited', async () => {
  const call = await shop()
  const { updatedAt } = (await call<Product>('GET /products/301')).data
  expect(await call('PUT /products/301', { price: 54, expectedUpdatedAt: updatedAt })).toMatchObject({
    data: { price: 54, name: '招牌牛肉麵' },
  })
  expect(await call('PUT /products/301', { price: 56, expectedUpdatedAt: updatedAt })).toMatchObject({
    ...{ code: 409, data: { reason: 'product_conflict', product: { id: 301, price: 54 } } },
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
