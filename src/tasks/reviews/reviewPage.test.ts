import { enableAutoUnmount, mount } from '@vue/test-utils'
import { h } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import type { PublishReview } from '@/playback/reviews/publishReview'
import { appealProblem } from './appeal'
import { targetDevice } from './reviewRecord'
import { usePublishReview, type ReviewRecord } from './usePublishReview'
import { useReviewActions } from './useReviewActions'

enableAutoUnmount(afterEach)

const rejected = { id: 7, version: 3, state: 'rejected' } as PublishReview
const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const refusal = (code: number, errorCode = '') => new ApiError('Not now.', { code, data: { errorCode } })

async function open(id: number) {
  const get = vi.spyOn(apiClient, 'get').mockResolvedValue(answer(rejected))
  const post = vi.spyOn(apiClient, 'post')
  const page: { record: ReviewRecord; actions: ReturnType<typeof useReviewActions> }[] = []
  const Page = {
    setup() {
      const record = usePublishReview(id)
      page.push({ record, actions: useReviewActions(record) })
      return () => h('p')
    },
  }
  mount(Page, { global: { plugins: [messageCatalog] } })
  await vi.waitFor(() => expect(page[0]?.record.review.value ?? page[0]?.record.isGone.value).toBeTruthy())
  if (!page[0]) throw new Error('no page')
  return { ...page[0], get, post }
}

it.each([0, NaN, -3])('asks nobody for review %d', async (id) => {
  const { record, get } = await open(id)
  expect([record.isGone.value, get.mock.calls.length]).toEqual([true, 0])
})

it('shows what the service made of an appeal', async () => {
  const { record, actions, get, post } = await open(7)
  const appealing = { ...rejected, version: 4, state: 'appealing' }
  post.mockResolvedValue(answer(appealing))
  get.mockResolvedValue(answer(appealing))
  expect(await actions.appeal('Look again')).toBe(true)
  expect(post.mock.lastCall?.slice(0, 2)).toEqual([
    '/publish-reviews/7/appeal',
    { version: 3, reason: 'Look again' },
  ])
  expect(record.review.value).toEqual(appealing)
})

it.each([
  [refusal(404), { error: '', isGone: true, asked: 1 }],
  [refusal(409, 'publish_review_stale'), { error: 'Not now.', isGone: false, asked: 2 }],
  [refusal(400), { error: 'Not now.', isGone: false, asked: 1 }],
  [refusal(500), { error: 'The action was not completed. Please try again.', isGone: false, asked: 1 }],
])('takes failure %# of an action for what it says', async (failure, expected) => {
  const { record, actions, get, post } = await open(7)
  post.mockRejectedValue(failure)
  expect(await actions.restore()).toBe(false)
  expect({
    error: actions.error.value,
    isGone: record.isGone.value,
    asked: get.mock.calls.length,
  }).toEqual(expected)
})

it('leads to the display that the merchant came from, else to one that is still there', () => {
  const devices = [
    { id: 1, name: '' },
    { id: 2, name: 'Entrance' },
    { id: 3, name: 'Counter' },
  ]
  expect([3, 9].map((cameFrom) => targetDevice(devices, cameFrom))).toEqual([3, 2])
  expect([targetDevice([{ id: 1, name: '' }], 9), targetDevice([], 9)]).toEqual([1, 0])
})

it('takes an appeal of one to 2000 characters, blanks around it aside', () => {
  const notes = [' \n', ` ${'😀'.repeat(2000)} `, 'x'.repeat(2001)]
  expect(notes.map(appealProblem)).toEqual(['pr.appealRequired', '', 'pr.appealTooLong'])
})
