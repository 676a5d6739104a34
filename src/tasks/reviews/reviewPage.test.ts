import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, ref } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { readPublishReview } from '@/playback/reviews/publishReview'
import { appealProblem } from './appeal'
import AppealForm from './AppealForm.vue'
import { targetDevice } from './reviewRecord'
import ReviewControls from './ReviewControls.vue'
import { usePublishReview, type ReviewRecord } from './usePublishReview'
import { useReviewActions } from './useReviewActions'

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())

const rejected = { id: 7, version: 3, state: 'rejected' }
const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const refusal = (code: number, errorCode = '') => new ApiError('Not now.', { code, data: { errorCode } })

const deleted = { ...rejected, version: 4, state: 'deleted' }

async function open(id: number, stands: unknown = rejected) {
  const get = vi.spyOn(apiClient, 'get').mockResolvedValue(answer(stands))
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
  await flushPromises()
  if (!page[0]) throw new Error('no page')
  return { ...page[0], get, post }
}

it.each([0, NaN, -3])('asks nobody for review %d', async (id) => {
  const { record, get } = await open(id)
  expect([record.state.value, get.mock.calls.length]).toEqual(['missing', 0])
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
  expect(record.review.value).toEqual(readPublishReview(appealing))
})

const lost = new ApiError('', { isTransportError: true })
const back = { ...rejected, version: 5 }

it.each([
  ['an answer that got lost', lost, back, { isDone: true, error: '' }],
  ['an answer without the record', null, back, { isDone: true, error: '' }],
  ['a repeat of what was done', refusal(409, 'publish_review_state'), back, { isDone: true, error: '' }],
  ['a refusal', refusal(409, 'publish_review_stale'), deleted, { isDone: false, error: 'Not now.' }],
  ['trouble that changed nothing', refusal(500), deleted, { isDone: false, error: t('common.unconfirmed') }],
])('tells %s by what stands there', async (_, outcome, now, expected) => {
  const { record, actions, get, post } = await open(7, deleted)
  vi.useFakeTimers()
  post.mockImplementation(() => (outcome ? Promise.reject(outcome) : Promise.resolve(answer(outcome))))
  get.mockResolvedValue(answer(now))
  const restored = actions.restore()
  await vi.advanceTimersByTimeAsync(5000)
  expect({ isDone: await restored, error: actions.error.value }).toEqual(expected)
  expect(record.review.value).toMatchObject(now)
})

it('has lost a review that the service no longer knows', async () => {
  const { record, actions, get, post } = await open(7, deleted)
  for (const call of [get, post]) call.mockRejectedValue(refusal(404))
  expect(await actions.restore()).toBe(false)
  expect(record.state.value).toBe('missing')
})

it.each([null, {}, { id: 7 }, 'soon'])('takes the answer %j for a failed one', async (data) => {
  const { record } = await open(7, data)
  expect([record.review.value, record.state.value]).toEqual([null, 'failed'])
})

it.each([
  [undefined, 'pr.sourceGone'],
  ['Look again', 'pr.appealRefused'],
])('says why there is no appeal after the appeal "%s"', async (appealReason, words) => {
  const stands = { ...rejected, appealReason, actions: { replace: true } }
  const { record } = await open(7, stands)
  const review = readPublishReview(stands)
  const props = { review: review ?? expect.fail(), record, deviceId: 0 }
  const routes = [{ path: '/', component: { render: () => null } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const controls = mount(ReviewControls, { props, global: { plugins: [messageCatalog, router] } })
  expect(controls.get('[role="status"]').text()).toBe(t(words))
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

it('asks before an appeal is dropped that was typed and not sent', async () => {
  const note = ref('')
  const Form = {
    setup: () => () =>
      h(AppealForm, {
        sending: false,
        modelValue: note.value,
        'onUpdate:modelValue': (text) => (note.value = text),
      }),
  }
  const routes = [
    { path: '/', component: { render: () => null } },
    { path: '/review', component: Form },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/review')
  const page = mount(RouterView, { global: { plugins: [messageCatalog, router] } })
  await page.get('textarea').setValue('Look again')
  const answerWith = async (button: string) => {
    const leaving = router.push('/')
    await vi.waitFor(() => expect(document.querySelector(button)).not.toBeNull())
    document.querySelector<HTMLElement>(button)?.click()
    await leaving
    return router.currentRoute.value.path
  }
  expect(await answerWith('[data-confirm-cancel]')).toBe('/review')
  document.body.replaceChildren()
  expect(await answerWith('[data-confirm-action]')).toBe('/')
})

it('takes an appeal of one to 2000 characters, blanks around it aside', () => {
  const notes = [' \n', ` ${'😀'.repeat(2000)} `, 'x'.repeat(2001)]
  expect(notes.map(appealProblem)).toEqual(['pr.appealRequired', '', 'pr.appealTooLong'])
})
