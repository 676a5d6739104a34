/*
 * Checks the lists of publish reviews and what a merchant may do with a rejected one. Each test
 * signs in to its own service and works on reviews that are there from the start. The second test
 * is one chain of calls, in which every accepted action raises the version that the next one must
 * name.
 */
import { expect, it } from 'vitest'
import type { PublishReview, PublishReviewList } from '@/playback/reviews/publishReview'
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
  // A rejected review still counts as active, because the merchant can act on it.
  expect(await statesOf('deviceId=21&scope=active')).toEqual([
    'Clay pot rice, evenings: manual',
    '學生優惠: rejected',
  ])
  expect(await statesOf('deviceId=22&scope=history')).toEqual(['Iced lemon tea: approved'])
  expect(await phone.call('GET /publish-reviews/72', undefined, accessToken)).toMatchObject({
    data: { rejectReason: expect.any(String), actions: { appeal: true, restore: false } },
  })
})

it('takes an appeal once, and only against the review that the merchant saw', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const act = (action: string, body: object) =>
    phone.call<PublishReview>(`POST /publish-reviews/72/${action}`, body, accessToken)
  // Version 2 becomes 3 by removing and 4 by restoring, so the appeal below is stale with 2 and
  // accepted with 4.
  const removed = await act('remove', { version: 2 })
  expect(removed.data).toMatchObject({ state: 'deleted', version: 3, actions: { restore: true } })
  expect(await act('restore', { version: 3 })).toMatchObject({ data: { state: 'rejected' } })

  const appeal = (version: number) => act('appeal', { version, reason: 'The dates are on the poster.' })
  const stale = { code: 409, data: { errorCode: 'publish_review_stale' } }
  expect(await appeal(2)).toMatchObject(stale)
  expect(await appeal(4)).toMatchObject({
    data: { state: 'appealing', appealReason: 'The dates are on the poster.', actions: { appeal: false } },
  })
  // The appeal made it version 5; the approval that follows by itself lies ahead and is not
  // counted yet. The version therefore fits, and it is the state that refuses a second appeal.
  expect(await appeal(5)).toMatchObject({ code: 409, data: { errorCode: 'publish_review_state' } })
})
