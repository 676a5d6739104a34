import { expect, it } from 'vitest'
import type { PublishReviewList } from '@/task-operations/reviews/publishReview'
import { startService } from '../testCalls'

it('lists the reviews of a display as those that go on and those that are over', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const statesOf = async (query: string) => {
    const answer = await phone.call<PublishReviewList>(
      `GET /publish-reviews?${query}`,
      undefined,
      accessToken,
    )
    return answer.data.list.map(({ name, state }) => `${name}: ${state}`)
  }
  expect(await statesOf('deviceId=21&scope=active')).toEqual([
    'Clay pot rice, evenings: manual',
    '學生優惠: rejected',
  ])
  expect(await statesOf('deviceId=22&scope=history')).toEqual(['Iced lemon tea: approved'])
  expect(await phone.call('GET /publish-reviews/72', undefined, accessToken)).toMatchObject({
    data: { rejectReason: expect.any(String), actions: { appeal: true, restore: false } },
  })
})
