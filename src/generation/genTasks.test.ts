/*
 * Drives the store of followed generations against a scripted service and a clock that stands
 * still until a test moves it. Each test puts what the service knows into `answers` by task id,
 * tracks or preloads tasks, lets polls pass with `tick`, and then reads the store, the session
 * storage or the list of requests. User 5 is signed in beforehand, because records are kept per
 * user.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { signInAs } from '@/core/stores/signInAs'
import { useUserStore } from '@/core/stores/user'
import type { GenerationTask } from '@/generation/api'
import { useGenTasksStore } from './genTasks'

const START = Date.parse('2026-12-01T09:00:00Z')
const MINUTE = 60_000
const KEY = 'tarvo-gen-tasks:5'

let asked: string[]
/**
 * A test may put in a promise and resolve it later, to hold a request open while something else
 * happens. An id without an entry stands for a phone without a signal.
 */
let answers: Record<number, Partial<GenerationTask> | Promise<Partial<GenerationTask>>>

const stored = () => JSON.parse(sessionStorage.getItem(KEY) ?? '[]') as Record<string, unknown>[]

beforeEach(() => {
  vi.useFakeTimers({ now: START })
  asked = []
  answers = {}
  vi.spyOn(apiClient, 'get').mockImplementation(async (path, options) => {
    // A request that is not silent gets a suffix, so comparing with bare paths also proves that
    // each one was silent.
    asked.push(`${path}${options?.silent ? '' : ' aloud'}`)
    const answer = await answers[Number(path.split('/').at(-1))]
    if (!answer) throw new Error('no signal')
    return { code: 0, message: '', data: answer as never }
  })
  signInAs(5)
})
afterEach(() => void vi.useRealTimers())

/**
 * The async variant lets promises settle as well, so the answer to a poll is already in the store
 * when this returns.
 */
const tick = () => vi.advanceTimersByTimeAsync(2000)

// The first tick finds no answer and changes nothing. The later "pending" brings a new stage but
// cannot take the status back from "processing". An empty error text is replaced by a general one.
// Four ticks make four requests, and the minute after adds none, since the interval is cleared
// once no task is active.
it('follows a generation to its end, silently, and then leaves the service alone', async () => {
  const store = useGenTasksStore()
  store.track({ taskId: 7, adId: 42 })
  expect(store.getTask(7)).toMatchObject({ adName: 'Ad #42', status: 'pending' })
  await tick()
  answers[7] = { status: 'processing', stage: 'generating' }
  await tick()
  answers[7] = { status: 'pending', stage: 'saving' }
  await tick()
  expect(store.getTask(7)).toMatchObject({ status: 'processing', stage: 'saving' })
  answers[7] = { status: 'failed', errorMsg: '' }
  await tick()
  expect(store.getTask(7)).toMatchObject({
    status: 'failed',
    errorMsg: 'Unknown error',
    notifyAt: Date.now(),
  })
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(asked).toEqual(Array(4).fill('/ads/tasks/7'))
})

it('goes on after a reload, and gives up after ten minutes when the service knows no end', async () => {
  // Without `followedSince`, a stored task counts from `startedAt`, so the minutes given here are
  // its age against the time limit.
  const task = (taskId: number, minutes: number) => ({
    taskId,
    adId: 1,
    status: 'processing',
    startedAt: new Date(START - minutes * MINUTE).toISOString(),
  })
  // Each of these fails to parse, and must be dropped without taking the four good tasks with it.
  const broken = [{ taskId: 0 }, 'x', { ...task(3, 1), startedAt: 'soon' }]
  const tasks = [task(1, 11), task(2, 11), task(4, 11), task(5, 9)]
  sessionStorage.setItem(KEY, JSON.stringify([...tasks, ...broken]))
  // Tasks 1 and 2 are both 11 minutes old, but an outcome is looked at before the age: 1 becomes
  // done and only 2 times out.
  answers = { 1: { status: 'done' }, 2: { status: 'processing' }, 5: { status: 'processing' } }
  const store = useGenTasksStore()
  await tick()
  // Nobody answered for task 4, so nobody knows.
  const statuses = () => [1, 2, 4, 5].map((taskId) => store.getTask(taskId)?.status)
  expect(statuses()).toEqual(['done', 'timedOut', 'processing', 'processing'])
  // Task 5 was 9 minutes old at the start, so another minute and the tick before it carry it past
  // ten. Task 4 stays as it is however old it gets, because a missing answer never reaches the
  // check of its age.
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(statuses()).toEqual(['done', 'timedOut', 'processing', 'timedOut'])
})

it('follows a generation to its end on a phone whose clock is ahead of the service', async () => {
  const store = useGenTasksStore()
  // The service's start lies 11 minutes back, yet the limit is measured from `followedSince`,
  // which `track` takes from the phone's clock. Measured from `startedAt`, the first "processing"
  // would time the task out.
  store.track({ taskId: 7, adId: 42, startedAt: new Date(START - 11 * MINUTE).toISOString() })
  answers[7] = { status: 'processing' }
  await tick()
  expect(store.getTask(7)?.status).toBe('processing')
  answers[7] = { status: 'done' }
  await tick()
  expect(store.getTask(7)?.status).toBe('done')
})

it('asks nobody while the phone is put away, and at once how it ended when the merchant is back', async () => {
  const store = useGenTasksStore()
  const visibility = vi.spyOn(document, 'visibilityState', 'get')
  const look = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  store.track({ taskId: 7, adId: 42 })
  look('hidden')
  // The interval keeps running while hidden, but each poll returns before it asks. Twelve minutes
  // is past the limit, and still the outcome counts on return.
  await vi.advanceTimersByTimeAsync(12 * MINUTE)
  expect(asked).toEqual([])
  answers[7] = { status: 'done' }
  look('visible')
  // No time is advanced here: the visibility event itself has to start the poll.
  await flushPromises()
  expect(store.getTask(7)).toMatchObject({ status: 'done', notifyAt: Date.now() })
  visibility.mockRestore()
})

it('tells of a generation that is done when it is first heard of', () => {
  const store = useGenTasksStore()
  store.track({ taskId: 7, adId: 42, status: 'done' })
  store.track({ taskId: 8, adId: 42, status: 'failed' })
  // A success gets its notice at once. A failure that was already over gets none, as the page that
  // found it tells of it.
  expect([store.getTask(7)?.notifyAt, store.getTask(8)?.notifyAt]).toEqual([START, undefined])
})

it('lets nobody else change its records', () => {
  // Vue ignores a write to a readonly proxy and warns in development, so the warning is expected
  // here.
  vi.spyOn(console, 'warn').mockReturnValue()
  const store = useGenTasksStore()
  store.track({ taskId: 7, adId: 42 })
  for (const task of [store.getTask(7), store.tasks[7], store.visibleTasks[0]]) {
    Object.assign(task ?? {}, { status: 'done' })
  }
  expect(store.getTask(7)?.status).toBe('pending')
})

it('shows and stores nothing of one user for the next', async () => {
  const store = useGenTasksStore()
  // The promise below replaces this at once, since its executor runs synchronously. The
  // placeholder only gives the variable its type.
  let answer = (_: Partial<GenerationTask>) => {}
  answers[7] = new Promise((resolve) => (answer = resolve))
  store.track({ taskId: 7, adId: 42 })
  store.track({ taskId: 8, adId: 43 })
  await tick()
  useUserStore().logout()
  expect([store.visibleTasks, sessionStorage.length]).toEqual([[], 0])
  signInAs(6)
  // The answer for user 5 arrives when user 6 is signed in. Task 7 is no longer among the records,
  // so the answer is dropped instead of being saved under the new user.
  answer({ status: 'done' })
  await flushPromises()
  await tick()
  expect([store.visibleTasks, sessionStorage.length]).toEqual([[], 0])
  expect(asked).toEqual(['/ads/tasks/7', '/ads/tasks/8'])
})

it('learns how a generation ended while the answer about another one hangs', async () => {
  const store = useGenTasksStore()
  // Task 7 stays marked as being asked about, so the second tick does not ask again, while 8 is
  // followed on its own and ends.
  answers = { 7: new Promise(() => {}), 8: { status: 'done' } }
  for (const taskId of [7, 8]) store.track({ taskId, adId: 42 })
  await tick()
  await tick()
  expect(store.getTask(8)?.status).toBe('done')
  expect(asked).toEqual(['/ads/tasks/7', '/ads/tasks/8'])
})

it('keeps an outcome that a page learned while the service was asked', async () => {
  const store = useGenTasksStore()
  let answer = (_: Partial<GenerationTask>) => {}
  answers[7] = new Promise((resolve) => (answer = resolve))
  store.track({ taskId: 7, adId: 42, kind: 'character' })
  await tick()
  // The page settles the task while the request is open. Both the late "processing" and the later
  // `track` must then leave it alone, as only active tasks take over an answer and `track` returns
  // early on an outcome.
  store.settle(7, 'done')
  answer({ status: 'processing' })
  await flushPromises()
  store.track({ taskId: 7, adId: 42, status: 'pending' })
  expect(store.getTask(7)).toMatchObject({ status: 'done', adName: 'My favorite character' })
  // The clock has not moved since `settle`, so the present moment is exactly `doneAt`, which JSON
  // stores as an ISO string.
  expect(stored()).toMatchObject([{ taskId: 7, status: 'done', doneAt: new Date().toISOString() }])
})

it('tells a failure again only with another text, and never restarts its notice', () => {
  const store = useGenTasksStore()
  store.track({ taskId: 7, adId: 42 })
  store.settle(7, 'failed', 'HTTP 429')
  vi.advanceTimersByTime(1000)
  store.settle(7, 'failed', 'HTTP 429')
  // The same status with the same text writes nothing, so `updatedAt` is still the time of the
  // first failure.
  expect(store.getTask(7)).toMatchObject({ updatedAt: START, notifyAt: START })
  store.settle(7, 'failed', 'HTTP 500')
  expect(store.getTask(7)).toMatchObject({ errorMsg: 'HTTP 500', updatedAt: START + 1000, notifyAt: START })
})

it('finds the newest task of a template', () => {
  const store = useGenTasksStore()
  for (const taskId of [9, 8]) store.track({ taskId, adId: taskId, templateKey: 'menu--3' })
  // Both were tracked in the same millisecond, so the higher task id decides, not the order of
  // tracking.
  expect(store.latestForTemplate('menu--3')?.taskId).toBe(9)
  vi.advanceTimersByTime(1000)
  // Settling moves the last activity of 8 to one second after that of 9, which outweighs the id.
  store.settle(8, 'done')
  expect(store.latestForTemplate('menu--3')?.taskId).toBe(8)
  expect(store.latestForTemplate('')).toBeUndefined()
  // Ad ids equal task ids in this test, so this removes task 8 alone.
  store.dismissAd(8)
  expect(store.latestForTemplate('menu--3')?.taskId).toBe(9)
})
