/*
 * Runs `beginGeneration` against a mocked `post` and the real task store, and checks what is sent,
 * what is followed and what is kept for a character. The helper `answer` can also change the world
 * while the request is under way, which is how a change of page or user is played.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { signInAs } from '@/core/stores/signInAs'
import type { GenerationTask } from '@/generation/api'
import { useGenTasksStore } from '@/generation/genTasks'
import { beginGeneration } from './beginGeneration'
import { readCharacterJob } from './characterJob'

const order = { adId: 42, adName: 'Winter lunch', request: { requestId: 'r1', customText: 'Soup' } }

// Fake timers hold the clock still, so `notifyAt` can be compared with `Date.now()` exactly.
beforeEach(() => {
  vi.useFakeTimers()
  signInAs(5)
})
afterEach(() => void vi.useRealTimers())

function answer(task: Partial<GenerationTask>, meanwhile = () => {}) {
  return vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    // Runs after the order has gone out and before its answer is there, the moment in which page
    // or user may change.
    meanwhile()
    return { code: 0, message: '', data: task as never }
  })
}

it.each([
  ['a brief', {}, '/ads/42/generate'],
  ['a layout', { isLayout: true }, '/ads/42/template-generate'],
])('begins %s and follows it', async (_, way, path) => {
  const post = answer({ taskId: 7, status: 'processing', stage: 'queued' })
  const task = await beginGeneration({ ...order, ...way, templateKey: 'menu--3' })
  // Only path and body are compared; the options in third place are left out.
  expect(post.mock.calls.map((call) => call.slice(0, 2))).toEqual([[path, order.request]])
  expect(task).toMatchObject({ taskId: 7, adName: 'Winter lunch', status: 'processing', stage: 'queued' })
  expect(useGenTasksStore().latestForTemplate('menu--3')).toEqual(task)
})

it('finds the same generation again when its answer was lost, also when it has failed since', async () => {
  vi.spyOn(apiClient, 'post').mockRejectedValueOnce(new Error('no signal'))
  await expect(beginGeneration(order)).rejects.toThrow('no signal')
  // The repeated order meets a generation that is already over, so it is tracked and settled in
  // one go.
  answer({ id: 7, status: 'failed', errorMsg: 'HTTP 429' })
  const task = await beginGeneration(order)
  expect(task).toMatchObject({ taskId: 7, status: 'failed', errorMsg: 'HTTP 429', notifyAt: Date.now() })
  // An answer with neither `taskId` nor `id` leaves nothing to follow, and is refused before
  // anything is stored.
  answer({ status: 'pending' })
  await expect(beginGeneration(order)).rejects.toThrow('Missing task ID')
})

it.each([
  ['lunch', 'lunch'],
  ['', undefined],
  [undefined, 'dinner'],
])('ordered for the task "%s", it belongs to "%s", whatever page the answer finds', async (flow, kept) => {
  // The address changes during the call: a given flow wins over it, an empty one means none, and
  // only a missing one takes "dinner" from the page.
  answer({ taskId: 7 }, () => history.replaceState(null, '', '?flow=dinner'))
  expect((await beginGeneration({ ...order, flow }))?.flow).toBe(kept)
  history.replaceState(null, '', '?')
})

it('keeps what a character is to become, and nothing for whoever signed in meanwhile', async () => {
  const character = { name: 'Auntie Mei', style: '', prompt: 'A smile', photos: [], official: null }
  answer({ taskId: 7 })
  expect(await beginGeneration({ ...order, character })).toMatchObject({
    kind: 'character',
    status: 'pending',
  })
  expect(readCharacterJob(5)).toMatchObject({ ...character, taskId: 7, adId: 42 })

  answer({ taskId: 8 }, () => signInAs(6))
  // User 6 is signed in when the answer for user 5 arrives, so neither a task nor a character job
  // may be left for user 6.
  expect(await beginGeneration({ ...order, character })).toBeNull()
  expect([useGenTasksStore().visibleTasks, readCharacterJob(6)]).toEqual([[], null])
})
