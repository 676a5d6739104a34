import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError, isRefused } from '@/core/http/errors'
import { storedRecord } from '@/core/storage/storedRecord'
import { sendOnce, type Attempt } from './sendOnce'

interface Order extends Attempt {
  requestId: string
  text: string
}

const refusal = (code: number) => new ApiError('no', { code })
const lost = new ApiError('', { isTransportError: true })

const send = vi.fn<(order: Order) => Promise<string | null>>()
const find = vi.fn<(order: Order) => Promise<string | null>>()
const record = storedRecord({ key: 'order:1', read: (value) => value as Order | null })
/** As a page does it that was opened anew. */
const openPage = (rules = {}) => sendOnce({ record, send, find, ...rules })
const order = (text: string): Order => ({ requestId: text, text })
const sentTexts = () => send.mock.calls.map(([{ text }]) => text)

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  find.mockResolvedValue(null)
})
afterEach(() => {
  record.remove()
  vi.useRealTimers()
})

it('sends exactly the same until the service has answered, also after a reload', async () => {
  send.mockRejectedValueOnce(lost).mockResolvedValueOnce(null).mockResolvedValue('made')
  const page = openPage()
  expect(await page.submit(order('first'))).toMatchObject({ kind: 'unknown' })
  expect(await page.submit(order('second'))).toMatchObject({ kind: 'unknown' })
  const { requestId, text } = order('first')
  expect(await openPage().submit(order('third'))).toMatchObject({
    kind: 'done',
    answer: 'made',
    sent: { requestId, text },
  })
  await openPage().submit(order('fourth'))
  expect(sentTexts()).toEqual(['first', 'first', 'first', 'fourth'])
})

it('keeps it before it is sent, and takes an impatient second tap for the first', async () => {
  let answer = (_: string) => {}
  send.mockImplementation(() => new Promise((resolve) => (answer = resolve)))
  const page = openPage()
  const taps = [page.submit(order('first')), page.submit(order('second'))]
  expect(record.read()?.text).toBe('first')
  answer('made')
  expect((await Promise.all(taps)).map(({ kind }) => kind)).toEqual(['done', 'done'])
  expect(sentTexts()).toEqual(['first'])
  expect(record.read()).toBeNull()
})

it.each([
  // After a lost answer, the second try is refused. In between and afterwards the service knows:
  [400, 0, null, 'unknown'],
  [400, 60, null, 'refused'],
  [400, 0, 'made', 'done'],
  [400, 60, 'made', 'done'],
  [401, 60, 'made', 'unknown'],
  [403, 60, null, 'unknown'],
  [408, 60, null, 'unknown'],
  [429, 60, null, 'unknown'],
  [500, 60, null, 'unknown'],
])('a repeat refused with %i after %i s, where the service knows %s: %s', async (code, wait, known, kind) => {
  send.mockRejectedValueOnce(lost).mockRejectedValueOnce(refusal(code))
  find.mockResolvedValue(known)
  const page = openPage()
  await page.submit(order('first'))
  vi.advanceTimersByTime(wait * 1000)
  expect(await page.submit(order('second'))).toMatchObject({ kind })
  expect(record.read() !== null).toBe(kind === 'unknown')
})

it.each([
  ['does not know the first try', null, 'refused'],
  ['knows it', 'made', 'done'],
  ['cannot say', lost, 'unknown'],
])('a repeat refused for what it says, where the service %s', async (_, known, kind) => {
  send.mockRejectedValueOnce(lost).mockRejectedValueOnce(refusal(400))
  if (known instanceof Error) find.mockRejectedValue(known)
  else find.mockResolvedValue(known)
  const page = openPage({ refusesAlike: true })
  await page.submit(order('first'))
  expect(await page.submit(order('second'))).toMatchObject({ kind })
  expect(record.read() !== null).toBe(kind === 'unknown')
})

it.each([
  [403, 'made', 'refused'],
  [1003, null, 'refused'],
  // The service had trouble after it was done.
  [1003, 'made', 'done'],
])('a first try refused with %i, where the service knows %s: %s', async (code, known, kind) => {
  send.mockRejectedValue(refusal(code))
  find.mockResolvedValue(known)
  const page = openPage({ hasNoId: true, isRefusal: isRefused })
  expect(await page.submit(order('first'))).toMatchObject({ kind })
  expect(record.read()).toBeNull()
})

it('counts "not found" as "not done" only a minute after the last try', async () => {
  send.mockRejectedValue(lost)
  const page = openPage()
  await page.submit(order('first'))
  expect(await page.ask()).toEqual({ kind: 'unknown' })
  vi.advanceTimersByTime(60_000)
  find.mockRejectedValueOnce(lost)
  expect(await page.ask()).toMatchObject({ kind: 'unknown' })
  expect(await page.ask()).toMatchObject({ kind: 'refused' })
  expect(page.open.value?.text).toBe('first')
  find.mockResolvedValue('made')
  expect(await page.ask()).toMatchObject({ kind: 'done' })
  expect(page.open.value).toBeNull()
})

it.each([
  ['made', 'done', ['first']],
  [null, 'done', ['first', 'first']],
  [lost, 'unknown', ['first']],
])('asks about what has no id before it repeats it; the service says %s', async (known, kind, texts) => {
  send.mockRejectedValueOnce(lost).mockResolvedValue('made')
  const page = openPage({ hasNoId: true })
  expect(await page.submit(order('first'))).toMatchObject({ kind: 'unknown' })
  if (known instanceof Error) find.mockRejectedValue(known)
  else find.mockResolvedValue(known)
  vi.setSystemTime(Date.now() - 3_600_000)
  const repeat = page.submit(order('second'))
  await vi.advanceTimersByTimeAsync(4999)
  expect(find).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(await repeat).toMatchObject({ kind })
  expect(sentTexts()).toEqual(texts)
})
