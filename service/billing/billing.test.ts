import { expect, it } from 'vitest'
import type { BillingPromo } from '@/billing/records'
import { startService } from '../testCalls'

it('offers the plans when told to, until the merchant waves them away', async () => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn()
  const isOffered = async (token = accessToken) =>
    (await call<BillingPromo>('GET /billing/promo', undefined, token)).data.show
  expect(await isOffered()).toBe(false)
  await call('POST /service/switches', { feature: 'promotion', value: true })
  expect(await isOffered()).toBe(true)
  await call('POST /billing/promo/dismiss', undefined, accessToken)
  const other = await signIn('new.owner', 'sovella-demo-2')
  expect([await isOffered(), await isOffered(other.accessToken)]).toEqual([false, true])
})
