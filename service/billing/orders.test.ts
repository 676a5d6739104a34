import { expect, it } from 'vitest'
import type { BillingOrder, BillingSummary, BillingUsageRecord, PointsRecord } from '@/billing/records'
import type { PagedList } from '@/core/http/client'
import { aiAd, aiBrief } from '../testBodies'
import { startService } from '../testCalls'

async function open() {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = async <T>(request: string, body?: object) =>
    (await phone.call<T>(request, body, accessToken)).data
  return { call, wait: () => phone.call('POST /service/clock', { forward: 7 }) }
}

it('hears of a payment only when asked for the third time, and then the plan changes', async () => {
  const { call } = await open()
  const { pendingOrder } = await call<BillingSummary>('GET /billing/summary')
  const ask = async () => {
    const sync = `POST /billing/orders/${pendingOrder?.id}/sync`
    const { order, checked } = await call<{ order: BillingOrder; checked: boolean }>(sync)
    return [checked, order.paymentStatus]
  }
  expect([await ask(), await ask(), await ask()]).toEqual([
    [false, 'pending'],
    [true, 'pending'],
    [true, 'paid'],
  ])
  const summary = await call<BillingSummary>('GET /billing/summary')
  expect([summary.planCode, summary.deviceQuota, summary.pendingOrder]).toEqual(['diamond', 60, undefined])
})

it('tells what was used from what the AI made, and what of it came from the extra points', async () => {
  const { call, wait } = await open()
  const { id } = await call<{ id: number }>('POST /ads', aiAd())
  const film = {
    outputType: 'video',
    videoModel: 'doubao-seedance-2-0-260128',
    videoRatio: '9:16',
    videoResolution: '1080p',
    videoDuration: 15,
    generateAudio: false,
    refVideoUrls: [],
    refAudioUrls: [],
    itemsPerPage: 0,
  }
  const make = (fails = false) =>
    call(
      `POST /ads/${id}/generate?aiConsent=1`,
      aiBrief({ ...film, customText: fails ? 'fail: HTTP 429' : '' }),
    )
  await make()
  await make(true)

  const newest = async () => (await call<PagedList<BillingUsageRecord>>('GET /billing/usage')).list[0]
  const film15 = { outputType: 'video', quantity: 15, points: 480 }
  expect(await newest()).toMatchObject({ ...film15, status: 'pending' })
  await wait()
  expect(await newest()).toMatchObject({ ...film15, status: 'released' })

  // 860 of the month's are left, which the second film exceeds by 100.
  const { list } = await call<PagedList<PointsRecord>>('GET /billing/points')
  expect(list.slice(0, 3).map(({ kind, amount, balanceAfter }) => [kind, amount, balanceAfter])).toEqual([
    ['refund', 100, 150],
    ['consume', -100, 50],
    ['consume', -50, 150],
  ])
})
