import { expect, it } from 'vitest'
import { startService } from '../testCalls'

it('keeps a merchant’s feedback once, however often it is sent', async () => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn()
  const feedback = { requestId: 'f1', category: 'billing', content: 'Paid twice', orderNo: 'SO-7' }
  const app = { page: '/settings', appVersion: '1.12.0', platform: 'app', locale: 'en-US' }
  const send = () => call<{ id: number }>('POST /feedback', { ...feedback, ...app }, accessToken)
  const { id } = (await send()).data
  expect((await send()).data.id).toBe(id)
  expect((await call('GET /feedback/mine', undefined, accessToken)).data).toMatchObject({
    list: [{ id, content: 'Paid twice', reportedOrderNo: 'SO-7' }],
    hasMore: false,
  })
})
