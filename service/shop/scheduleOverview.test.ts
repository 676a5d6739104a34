import { expect, it } from 'vitest'
import type { ScheduleOverview } from '@/playback/schedule-overview/scheduleOverview'
import { startService } from '../testCalls'

it('tells for each display what stands for it and how much is pending', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const { devices } = (await phone.call<ScheduleOverview>('GET /schedule-overview', undefined, accessToken))
    .data
  const lines = devices.map(({ id, category, representative, pendingCount }) => [
    ...[id, category, representative?.group, representative?.name, pendingCount],
  ])
  // "Window left" has the tea-time set and one review ahead; "Entrance" a review that was turned down.
  expect(lines.slice(0, 2)).toEqual([
    [21, 'scheduled', 'current', 'Beef noodles, lunch', 3],
    [22, 'scheduled', 'current', 'Iced lemon tea', 1],
  ])
})

it('lists a film that plays three times in a row once', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T>(request: string, body?: object) => phone.call<T>(request, body, accessToken)
  const task = { startNow: true, openEnded: true, name: 'Three times', requestId: 'r', expectStoreId: 12 }
  const plan = await call<{ token: string }>('POST /devices/25/task-plan', task)
  const items = [{ adId: 129, imageSeconds: 10, videoPlays: 3 }]
  const body = { ...task, items, planToken: plan.data.token, resolution: '' }
  expect(await call('POST /devices/25/tasks', body)).toMatchObject({ code: 0 })
  const { devices } = (await call<ScheduleOverview>('GET /schedule-overview')).data
  expect(devices.at(-1)?.representative).toMatchObject({ mediaCount: 1, media: [{ type: 'video' }] })
})
