/*
 * Tests planning and sending one task to three displays through the service's HTTP routes. Before
 * each case the clock is set to a fixed moment and a new service is started, so what plays on each
 * display is known. The helpers follow the app's own path: `plan` fetches the displays and asks
 * for tokens, `batch` turns the answer into a body to send, and `count` shows on how many displays
 * a task really arrived. The name of a batch also steers the service, which is how the cases bring
 * about lost answers and reviews.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Schedule } from '@/playback/schedule/schedule'
import type { BatchPlan, TaskBatch } from '@/tasks/batch/taskBatch'
import type { TaskChange } from '@/tasks/changes/taskChange'
import { startService } from '../testCalls'

const WINDOW = 21
const COUNTER = 23
const BACK_WALL = 25
/**
 * The lists of targets and counts below all follow this order, with the back wall first.
 */
const DISPLAYS = [BACK_WALL, WINDOW, COUNTER]
const atOnce = { startNow: true, openEnded: true }

let phone: ReturnType<typeof startService>
let token: string
// Only Date is faked; timers stay real, so asynchronous code that waits on them does not hang.
beforeEach(async () => {
  // Half past nine in the morning in Hong Kong, when the window plays lunch and the back wall nothing.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-12-23T01:30:00Z') })
  phone = startService()
  token = (await phone.signIn()).accessToken
})

/**
 * Reads `phone` and `token` at each call, since they are replaced before every case.
 */
const call = <T>(request: string, body?: unknown) =>
  phone.call<T>(request, body, token, { 'X-Timezone': 'Asia/Hong_Kong' })
const send = (body: object) => call<TaskBatch>('POST /task-batches', body)
/**
 * One number for each display, so [1, 1, 1] means once on each and [0, 0, 0] nowhere.
 */
const count = async (name: string) => {
  const lists = await Promise.all(DISPLAYS.map((id) => call<Schedule[]>(`GET /devices/${id}/schedules`)))
  return lists.map(({ data }) => data.filter(({ ad }) => ad?.name === name).length)
}

async function plan(timing: object = atOnce) {
  const devices = await Promise.all(DISPLAYS.map((id) => call<Device>(`GET /devices/${id}`)))
  const targets = devices.map(({ data }) => ({ deviceId: data.id, expectStoreId: data.storeId }))
  return { targets, answer: await call<BatchPlan>('POST /task-batches/plan', { ...timing, targets }) }
}

/** A new task for the three displays. On the window it takes the place of what plays there. */
async function batch(name: string) {
  const { targets, answer } = await plan()
  return {
    ...atOnce,
    name,
    batchId: 'first',
    reviewAware: true,
    items: [{ adId: 128, imageSeconds: 10, videoPlays: 1 }],
    targets: targets.map((target, place) => {
      // The plan answers in the order of the targets sent, so the place is enough to pair them.
      const planned = answer.data.targets[place]?.plan
      // Only a display with conflicts needs a resolution; the others send an empty one.
      const resolution = planned?.conflicts.length ? 'replace' : ''
      return { ...target, planToken: planned?.token, resolution }
    }),
  }
}

it('makes nothing while one display is not as it was planned', async () => {
  const body = await batch('Offer')
  const [wall, front, counter] = body.targets
  // Each target fails in its own way, except the counter, which is fine: a wrong store, no
  // resolution for a conflict, and an unknown device.
  const targets = [{ ...wall, expectStoreId: 11 }, { ...front, resolution: '' }, counter]
  expect(await send({ ...body, targets: [...targets, { ...wall, deviceId: 4711 }] })).toMatchObject({
    code: 409,
    data: {
      errorCode: 'batch_rejected',
      targets: [
        { deviceId: BACK_WALL, status: 'store_changed' },
        { deviceId: WINDOW, status: 'resolution_required' },
        { deviceId: COUNTER, status: 'ok' },
        { deviceId: 4711, status: 'device_unavailable' },
      ],
    },
  })
  // Not even the counter got its task, although its own status was 'ok'.
  expect(await count('Offer')).toEqual([0, 0, 0])

  expect((await send(body)).data).toMatchObject({
    state: 'submitted',
    targets: [{ deviceName: 'Back wall' }, { deviceId: WINDOW }, { deviceId: COUNTER }],
  })
  expect(await count('Offer')).toEqual([1, 1, 1])
  // The tokens date from before the first batch. Its tasks changed all three displays, so the same
  // body under a new id no longer fits any of them.
  expect(await send({ ...body, batchId: 'second' })).toMatchObject({
    data: { targets: DISPLAYS.map((deviceId) => ({ deviceId, status: 'plan_changed' })) },
  })
})

// With 'timeout' the tasks are made and only the answer fails; with 'lost' nothing is made. The
// caller sees a 504 both times and has to ask by id to tell them apart.
it.each([
  ['timeout', [1, 1, 1]],
  ['lost', [0, 0, 0]],
])('makes a batch once when its first try ends in "%s"', async (name, made) => {
  const body = await batch(name)
  expect((await send(body)).status).toBe(504)
  expect(await count(name)).toEqual(made)
  const found = await call('GET /task-batches/first')
  expect(found).toMatchObject(
    made[0] ? { data: { state: 'submitted' } } : { code: 404, data: { errorCode: 'batch_not_found' } },
  )
  // The same id again succeeds in both cases: it makes the tasks that are missing but does not
  // double those that exist.
  expect((await send(body)).code).toBe(0)
  expect(await count(name)).toEqual([1, 1, 1])
})

it('takes effect everywhere together once its content is approved', async () => {
  const body = await batch('Please review')
  const { data } = await send(body)
  expect(data).toMatchObject({ state: 'reviewing', targets: [{}, {}, {}] })
  // Sending it again while it waits is refused, with the id of the review that is already open.
  expect(await send(body)).toMatchObject({
    code: 409,
    data: { errorCode: 'publish_review_duplicate', reviewId: data.reviewId },
  })
  expect(await count('Please review')).toEqual([0, 0, 0])

  // Moves the clock past the approval. The tasks are made when the next call comes in, before that
  // call is answered.
  await phone.call('POST /service/clock', { forward: 41 })
  expect(await count('Please review')).toEqual([1, 1, 1])
  expect((await call('GET /task-batches/first')).data).toMatchObject({ state: 'submitted' })
  const { data: change } = await call<TaskChange>('GET /task-changes/first')
  expect(change).toMatchObject({ kind: 'batch', restorable: true })
})

// The first start lies about two years after the faked date; the second duration is one minute
// more than 365 days, which are 525,600 minutes.
describe('times that cannot be', () => {
  it.each([
    ['start_invalid', { startNow: false, startTime: '2029-01-01 10:00:00', openEnded: true }],
    ['duration_invalid', { startNow: true, openEnded: false, durationMinutes: 525_601 }],
  ])('are refused as "%s"', async (errorCode, timing) => {
    expect((await plan(timing)).answer).toMatchObject({ code: 400, data: { errorCode } })
  })
})
