import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { useRecord } from './useRecord'

interface Order {
  id: number
  isPaid?: boolean
}

const request = vi.fn<(id: number) => Promise<{ data: Order | null }>>()
const lost = new ApiError('', { isTransportError: true })
const unpaid = { id: 7, isPaid: false }
const paid = { id: 7, isPaid: true }

enableAutoUnmount(afterEach)
beforeEach(() => {
  signInAs(1)
  vi.useFakeTimers()
  request.mockReset().mockResolvedValue({ data: unpaid })
  return () => vi.useRealTimers()
})

async function open(first = 7) {
  const id = ref(first)
  const pages: ReturnType<typeof useRecord<Order>>[] = []
  const setup = () => {
    pages.push(
      useRecord({
        id: () => id.value,
        request: () => request(id.value),
        pause: 15_000,
        isOpen: ({ isPaid }) => !isPaid,
      }),
    )
    return () => h('p')
  }
  mount({ setup })
  await flushPromises()
  if (!pages[0]) throw new Error('no page')
  return { ...pages[0], id }
}

it.each<[string, Order | ApiError | null]>([
  ['ready', paid],
  ['missing', null],
  ['missing', new ApiError('', { code: 404 })],
  ['failed', new ApiError('', { code: 500 })],
  ['failed', lost],
])('is %s after answer %#', async (expected, answer) => {
  request.mockImplementation(async () => {
    if (answer instanceof ApiError) throw answer
    return { data: answer }
  })
  const { state, isLoading, record } = await open()
  expect([state.value, isLoading.value, record.value !== null]).toEqual([
    expected,
    false,
    expected === 'ready',
  ])
})

it.each([0, -3, 2.5, NaN])('asks nobody for record %d', async (id) => {
  const { state } = await open(id)
  expect([state.value, request.mock.calls.length]).toEqual(['missing', 0])
})

it('keeps what is known while the service is away, and asks until nothing can change', async () => {
  const { record, state, failure } = await open()
  request.mockRejectedValueOnce(lost).mockResolvedValue({ data: paid })
  await vi.advanceTimersByTimeAsync(15_000)
  expect([record.value, state.value, failure.value]).toEqual([unpaid, 'failed', lost])
  await vi.advanceTimersByTimeAsync(60_000)
  expect([record.value, state.value, request.mock.calls.length]).toEqual([paid, 'ready', 3])

  document.dispatchEvent(new Event('visibilitychange'))
  await flushPromises()
  expect(request).toHaveBeenCalledTimes(4)
})

it('shows nothing of another record or another user, whichever answer comes last', async () => {
  const { record, state, id } = await open()
  const answers: ((order: Order) => void)[] = []
  request.mockImplementation(() => new Promise((resolve) => answers.push((data) => resolve({ data }))))
  id.value = 8
  await flushPromises()
  expect([record.value, state.value]).toEqual([null, 'loading'])
  signInAs(2)
  await flushPromises()
  answers[1]?.({ id: 8, isPaid: true })
  answers[0]?.({ id: 8, isPaid: false })
  await flushPromises()
  expect(record.value).toEqual({ id: 8, isPaid: true })
})

it('keeps what an action made of it, whatever was being read meanwhile', async () => {
  const { record, state, refresh, take } = await open()
  let answer = (_: { data: Order }) => {}
  request.mockReturnValueOnce(new Promise((resolve) => (answer = resolve))).mockResolvedValue({ data: paid })
  void refresh()
  take(paid)
  answer({ data: unpaid })
  await flushPromises()
  expect(record.value).toEqual(paid)
  take(null)
  expect([record.value, state.value]).toEqual([null, 'missing'])
})
