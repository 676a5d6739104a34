import { expect, it } from 'vitest'
import type { Product } from '@/products/productRecord'
import { startService } from '../testCalls'

it('puts a finished photo into its product, unless that is full by then', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, accessToken)
  const media = Array.from({ length: 6 }, (_, index) => ({ type: 'image', url: `/${index}.png` }))
  for (const present of [0, 6]) {
    const product = {
      ...{ storeId: 11, name: '凍檸茶', media: media.slice(0, present) },
      requestId: `r${present}`,
    }
    const { id: productId } = (await call<Product>('POST /products', product)).data
    const { taskId } = (
      await call<{ taskId: number }>('POST /ai/product-image', { name: product.name, productId })
    ).data
    expect((await call(`GET /ads/tasks/${taskId}`)).data).toMatchObject({ status: 'pending' })

    await phone.call('POST /service/clock', { forward: 11 })
    const { media: now } = (await call<Product>(`GET /products/${productId}`)).data
    expect(now).toHaveLength(present || 1)
    const { data } = await call<{ resultData: { images: string[] } }>(`GET /ads/tasks/${taskId}`)
    expect(JSON.stringify(now).includes(data.resultData.images[0] ?? '')).toBe(present === 0)
  }
})
