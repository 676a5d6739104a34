/*
 * Checks how changes to a display's tasks are taken back, and how a failed delivery is sent again.
 * Each test gets its own signed-in phone from startPhone, whose helpers share one service and one
 * access token. Most tests replace what display 21 plays, cancel or restore that change, and
 * compare the schedules with those read before. Where the outcome depends on time, forward moves
 * the service's clock instead of waiting.
 */
import { expect, it } from 'vitest'
import type { Schedule } from '@/playback/schedule/schedule'
import type { TaskChange } from '@/tasks/changes/taskChange'
import type { RestorePlan } from '@/tasks/impact/plans'
import { taskBody } from '../testBodies'
import { startService } from '../testCalls'

/** Mei's phone, with what the service knows about a display's tasks. */
async function startPhone() {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T>(request: string, body?: object) => phone.call<T>(request, body, accessToken)
  const forward = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })

  /** Replaces what the window's display plays from then on, and gives the change's id. */
  async function replace(name: string, minutesAhead = 0): Promise<string> {
    // The seconds are cut off, so 10:07:42 becomes 10:07:00 and a start 2 minutes ahead really
    // lies between 1 and 2 minutes ahead. The text is in UTC and names the right moment only if
    // the phone's zone is UTC too.
    const startAt = new Date(Date.now() + minutesAhead * 60_000).toISOString()
    const startTime = `${startAt.slice(0, 16).replace('T', ' ')}:00`
    // With 0 minutes the spread adds nothing, so the body has startNow and no startTime.
    const timing = { startNow: !minutesAhead, ...(minutesAhead && { startTime }), openEnded: true }
    const body = await taskBody(call, 21, timing, { name, resolution: 'replace' })
    return (await call<{ operationId: string }>('POST /devices/21/tasks', body)).data.operationId
  }
  // Only name and end are compared, so a task that came back with the right end counts as restored
  // even if other fields differ.
  const tasks = async () => {
    const { data } = await call<Schedule[]>('GET /devices/21/schedules')
    return data.map(({ ad, endTime }) => [ad?.name, endTime])
  }
  return { call, forward, replace, tasks }
}

it('gives the tasks their time back when a change is cancelled, or restored once the display has it', async () => {
  const { call, replace, tasks } = await startPhone()
  const before = await tasks()
  // Two hours ahead is early enough to cancel. The change 2 minutes ahead further down is not,
  // although it has not begun either, and has to be restored.
  const operation = await replace('Offer', 120)
  expect(await tasks()).not.toEqual(before)
  expect(await call(`POST /task-changes/${operation}/cancel`)).toMatchObject({ data: { phase: 'cancelled' } })
  expect(await tasks()).toEqual(before)

  const soon = await replace('Sale', 2)
  expect(await call(`POST /task-changes/${soon}/cancel`)).toMatchObject({ code: 409 })
  // The restore has to carry the token of a plan read after the change was made.
  const { token: planToken } = (await call<RestorePlan>(`GET /task-changes/${soon}/restore-plan`)).data
  await call(`POST /task-changes/${soon}/restore`, { planToken, requestId: 'back' })
  expect(await tasks()).toEqual(before)
})

it('leaves a task stopped that was stopped before the change was cancelled', async () => {
  const { call, replace, tasks } = await startPhone()
  const operation = await replace('Offer', 120)
  // Stopping gives task 41 another end than the one the replacement left it with, so cancelling
  // must pass over it and give time back to the other task alone.
  await call('POST /devices/21/tasks/41/stop')
  await call(`POST /task-changes/${operation}/cancel`)
  expect((await tasks()).map(([name]) => name)).toEqual(['Tea time set'])
})

it('restores once what is left of the replaced tasks, as the merchant saw it', async () => {
  const { call, forward, replace, tasks } = await startPhone()
  const before = await tasks()
  const operation = await replace('Sale')
  // Ten minutes later the new task is playing, so this is a restore from the middle of it and not
  // a cancellation.
  await forward(600)
  const plan = async () => (await call<RestorePlan>(`GET /task-changes/${operation}/restore-plan`)).data
  const { token, items } = await plan()
  // The replaced tasks come first, then the change's own task, which has to end for them to
  // return.
  expect(items.map(({ name, effect }) => `${name}: ${effect}`)).toEqual([
    'Beef noodles, lunch: restore',
    'Tea time set: restore',
    'Sale: end',
  ])
  const restore = (planToken: string, requestId = 'again') =>
    call<{ operationId: string }>(`POST /task-changes/${operation}/restore`, { planToken, requestId })
  // This refused call has the same requestId as the one after it, so a refusal must not be
  // remembered as the answer to that request.
  expect(await restore('older')).toMatchObject({ code: 409, data: { errorCode: 'restore_stale' } })
  const restored = await restore(token)
  // The repeat is answered from the change already made. Judged by its token it would fail, as the
  // plan is no longer restorable by then.
  expect(await restore(token)).toEqual(restored)
  expect(await tasks()).toEqual(before)
  expect(await plan()).toMatchObject({ restorable: false })
  // The restored tasks count as played only after the display has had time to take them over.
  await forward(30)
  expect(await call(`GET /task-changes/${restored.data.operationId}`)).toMatchObject({
    data: {
      kind: 'restore',
      phase: 'played',
      restoreOf: operation,
      affected: [{ name: 'Sale', role: 'ended' }],
    },
  })
})

it('leaves a newer task alone when an earlier change is taken back', async () => {
  const { call, replace } = await startPhone()
  const operation = await replace('Sale')
  const restorable = async () => (await call<TaskChange>(`GET /task-changes/${operation}`)).data.restorable
  expect(await restorable()).toBe(true)
  // The newer task replaces Sale in turn, so taking the first change back would now run into it.
  await replace('Newer')
  expect(await restorable()).toBe(false)
  // An empty object matches any item, so nothing is claimed about the second one. The third is
  // Sale itself, which has already ended.
  expect(await call(`GET /task-changes/${operation}/restore-plan`)).toMatchObject({
    data: {
      restorable: false,
      items: [{ reason: 'conflict', conflictName: 'Newer' }, {}, { reason: 'ended' }],
    },
  })
})

it('sends a task again to a display that had no room for it', async () => {
  const { call, forward } = await startPhone()
  const read = async () => (await call<TaskChange>('GET /task-changes/gift-cards')).data
  const failed = await read()
  expect(failed).toMatchObject({
    phase: 'recovering',
    reason: 'device_failed',
    tasks: [{ delivery: { failureReason: 'storage_insufficient', retryable: true, playing: false } }],
  })
  // The fallback only satisfies the types when the list is empty; the expectation above has
  // already made sure of one task.
  const [{ scheduleId, delivery } = { scheduleId: 0, delivery: null }] = failed.tasks
  const retry = () =>
    call(`POST /devices/22/tasks/${scheduleId}/retry-delivery`, { attemptId: delivery?.attemptId })
  expect(await retry()).toMatchObject({ code: 0 })
  // The attempt named here has already been followed by a new one, so it cannot be retried twice.
  expect(await retry()).toMatchObject({ code: 409 })
  await forward(20)
  // The delivery keeps the time at which the task was first accepted, even though it arrived on a
  // later attempt.
  const delivered = { playing: true, acceptedAt: delivery?.acceptedAt }
  expect(await read()).toMatchObject({ phase: 'played', tasks: [{ delivery: delivered }] })
})
