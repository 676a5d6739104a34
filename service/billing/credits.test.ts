import { expect, it } from 'vitest'
import type { BillingSummary } from '@/billing/records'
import { aiAd, aiBrief } from '../testBodies'
import { startService } from '../testCalls'

const film = { videoRatio: '9:16', videoResolution: '1080p', videoDuration: 15, generateAudio: false }
const video = {
  outputType: 'video',
  videoModel: 'doubao-seedance-2-0-260128',
  ...film,
  refVideoUrls: [],
  refAudioUrls: [],
  itemsPerPage: 0,
}

async function open(username: string, password: string) {
  const phone = startService()
  const { accessToken } = await phone.signIn(username, password)
  const call = <T = { id: number }>(request: string, body?: object) =>
    phone.call<T>(request, body, accessToken)
  const { id } = (await call('POST /ads', aiAd())).data
  return {
    generate: (brief: object) => call(`POST /ads/${id}/generate?aiConsent=1`, aiBrief(brief)),
    photograph: (productId: number) =>
      call('POST /ai/product-image?aiConsent=1', {
        requestId: 'tea',
        name: 'Tea',
        description: '',
        productId,
      }),
    left: async () => (await call<BillingSummary>('GET /billing/summary')).data,
    wait: () => phone.call('POST /service/clock', { forward: 7 }),
  }
}

it('takes points for what the AI makes, the monthly ones first, and gives them back for what fails', async () => {
  const { generate, photograph, left, wait } = await open('mei.noodles', 'sovella-demo-1')
  expect(await left()).toMatchObject({ pointsAvailable: 1010, pointsMonthlyRemaining: 860 })
  await photograph(301)
  await generate({ customText: 'fail: HTTP 429' })
  expect(await left()).toMatchObject({ pointsAvailable: 990 })
  await wait()
  expect(await left()).toMatchObject({ pointsAvailable: 1000 })

  await generate(video)
  await generate(video)
  expect(await left()).toMatchObject({ pointsAvailable: 40, pointsMonthlyRemaining: 0, pointsExtra: 40 })
  expect(await generate(video)).toMatchObject({ code: 403, data: { reason: 'quota_exceeded' } })
})

it('takes images and seconds where the plan counts these', async () => {
  const { generate, photograph, left } = await open('harbour.mall', 'sovella-demo-3')
  await photograph(701)
  await generate(video)
  expect(await left()).toMatchObject({ imageQuotaRemaining: 211, videoQuotaRemaining: 420 })
})
