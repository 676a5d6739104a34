import { expect, it } from 'vitest'
import type { TaskChange } from '@/task-operations/changes/taskChange'
import { startService } from '../testCalls'

/** Mei's phone, with what the service knows about a display's tasks. */
async function startPhone() {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T>(request: string, body?: object) => phone.call<T>(request, body, accessToken)
  const forward = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })
  return { call, forward }
}

it('sends a task again to a display that had no room for it', async () => {
  const { call, forward } = await startPhone()
  const read = async () => (await call<TaskChange>('GET /task-changes/gift-cards')).data
  const failed = await read()
  expect(failed).toMatchObject({
    phase: 'recovering',
    reason: 'device_failed',
    tasks: [{ delivery: { failureReason: 'storage_insufficient', retryable: true, playing: false } }],
  })
  const [{ scheduleId, delivery } = { scheduleId: 0, delivery: null }] = failed.tasks
  const retry = () =>
    call(`POST /devices/22/tasks/${scheduleId}/retry-delivery`, { attemptId: delivery?.attemptId })
  expect(await retry()).toMatchObject({ code: 0 })
  expect(await retry()).toMatchObject({ code: 409 })
  await forward(20)
  expect(await read()).toMatchObject({ phase: 'played', tasks: [{ delivery: { playing: true } }] })
})
