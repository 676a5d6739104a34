import { beforeEach, expect, it } from 'vitest'
import type { Product } from '@/products/productRecord'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})
const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)

const TEA = 318
const PHOTO = 'POST /ai/product-image?aiConsent=1'
const photo = { requestId: 'a', name: '凍檸茶', description: '', productId: TEA }

it('puts a finished photo into its product, unless that is full by then', async () => {
  const mediaOf = async () => (await call<Product>(`GET /products/${TEA}`)).data.media ?? []
  for (const [present, after] of [
    [0, 1],
    [6, 6],
  ]) {
    const url = (index: number) => `https://media.example.com/${index}.png`
    const media = Array.from({ length: present ?? 0 }, (_, index) => ({ type: 'image', url: url(index) }))
    await call(`PUT /products/${TEA}`, { media })
    const ask = () => call<{ taskId: number }>(PHOTO, { ...photo, requestId: `with ${present}` })
    const { taskId } = (await ask()).data
    expect((await ask()).data).toEqual({ taskId })
    expect((await call(`GET /ads/tasks/${taskId}`)).data).toMatchObject({ status: 'pending' })

    await phone.call('POST /service/clock', { forward: 11 })
    expect(await mediaOf()).toHaveLength(after ?? 0)
    const { data } = await call<{ resultData: { images: string[] } }>(`GET /ads/tasks/${taskId}`)
    expect(JSON.stringify(await mediaOf()).includes(data.resultData.images[0] ?? '')).toBe(present === 0)
  }
})

it('leaves the choice of a model to who runs the service', async () => {
  const refusal = { code: 400, data: { field: 'model' } }
  expect(await call(PHOTO, { ...photo, model: '' })).toMatchObject(refusal)
})
