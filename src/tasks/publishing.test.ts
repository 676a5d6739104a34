import { expect, it, vi } from 'vitest'
import { phoneTimeZone } from '@/core/format/time'
import { exchange } from '@/core/http/transport'
import { keepChosenTimeZone } from '@/core/stores/chosenTimeZone'
import { planDeviceTask, publishAd } from './publishing'

vi.mock('@/core/http/transport')

function sent() {
  vi.mocked(exchange).mockResolvedValue({ code: 0, data: { token: 'a' } })
  return () => vi.mocked(exchange).mock.lastCall?.[0]
}

it('only what changes a display may be held for review', async () => {
  const last = sent()
  await publishAd(7, { requestId: 'a' })
  expect(last()?.body).toEqual({ requestId: 'a', reviewAware: true })
  await planDeviceTask(7, { requestId: 'a' })
  expect(last()?.body).toEqual({ requestId: 'a' })
})

it('has a start time read by the phone’s own clock, whatever zone the account is set to', async () => {
  keepChosenTimeZone('Asia/Tokyo')
  const last = sent()
  await planDeviceTask(7, { startTime: '2026-12-24 15:00:00' })
  expect(last()?.headers).toMatchObject({ 'X-Timezone': phoneTimeZone() })
})
