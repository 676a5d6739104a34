import { expect, it } from 'vitest'
import type { ScheduleOverview } from '@/playback/schedule/scheduleOverview'
import { taskBody } from '../testBodies'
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
  const items = [{ adId: 129, imageSeconds: 10, videoPlays: 3 }]
  const body = await taskBody(call, 25, { startNow: true, openEnded: true }, { name: 'Three times', items })
  expect(await call('POST /devices/25/tasks', body)).toMatchObject({ code: 0 })
  const { devices } = (await call<ScheduleOverview>('GET /schedule-overview')).data
  expect(devices.at(-1)?.representative).toMatchObject({ mediaCount: 1, media: [{ type: 'video' }] })
})
