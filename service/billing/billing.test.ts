import { expect, it } from 'vitest'
import { quotePlan } from '@/billing/plans/quotePlan'
import type { BillingPlan, BillingPromo, BillingSummary } from '@/billing/records'
import { startService } from '../testCalls'

it('offers the plans to who has none in force, until the merchant waves them away', async () => {
  const { call, signIn } = startService()
  const isOffered = async (token: string) =>
    (await call<BillingPromo>('GET /billing/promo', undefined, token)).data.show
  const [mei, newcomer, bakery] = [
    await signIn(),
    await signIn('new.owner', 'sovella-demo-2'),
    await signIn('old.bakery', 'sovella-demo-4'),
  ].map(({ accessToken }) => accessToken)
  await call('POST /billing/promo/dismiss', undefined, bakery)
  expect(await Promise.all([mei, newcomer, bakery].map((token = '') => isOffered(token)))).toEqual([
    false,
    true,
    false,
  ])
})

it('sells plans whose prices agree: Mei pays for the rest of her year, and at its rate', async () => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn()
  const { data: plans } = await call<BillingPlan[]>('GET /billing/plans', undefined, accessToken)
  const { data: summary } = await call<BillingSummary>('GET /billing/summary', undefined, accessToken)
  const quote = (wanted: string, extraDevices: number, months?: number) => {
    const plan = plans.find(({ code }) => code === wanted)
    return plan && quotePlan(plan, summary, plans, extraDevices, months).cents
  }
  expect([quote('diamond', 0), quote('gold', 2), quote('gold', 0, 12)]).toEqual([224000, 28000, 383040])
})
