/*
 * Follows app updates of a display through the service's own routes: carried out, planned,
 * withdrawn, refused and failed. Time is moved by hand through the service clock, so each expected
 * phase follows from the seconds passed. Each test starts a new service and signs in before its
 * first call.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { DeviceUpdateState } from '@/device-care/updates/deviceUpdate'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  // Only `wait` lets time pass, however busy the machine is.
  vi.useFakeTimers({ toFake: ['Date'] })
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T = DeviceUpdateState>(request: string, body?: unknown) => phone.call<T>(request, body, token)
async function wait(seconds: number) {
  // Signing in again after the jump gives the following calls a token issued at the new time.
  await phone.call('POST /service/clock', { forward: seconds })
  token = (await phone.signIn()).accessToken
}
const connect = (online: boolean) => phone.call('POST /service/displays', { id: 21, online })
const releaseId = 'display-3.9.0'
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString()

/**
 * An open request is told as phase and percent; without one, the phase of the last result is told,
 * or 'nothing'.
 */
async function seen() {
  const { request, lastResult } = (await call('GET /devices/21/app-update')).data
  return request ? `${request.phase} ${request.progress}` : (lastResult?.phase ?? 'nothing')
}

it('carries an update out while the display is online, and then tells its new version', async () => {
  await call('POST /devices/21/app-update', { releaseId })
  const steps = [await seen()]
  await wait(14)
  steps.push(await seen())
  await connect(false)
  // The hour without a connection must not count, so the download still stands at 50 afterwards.
  await wait(3600)
  steps.push(await seen())
  await connect(true)
  for (const seconds of [10, 5, 8, 6]) {
    await wait(seconds)
    steps.push(await seen())
  }
  // The online seconds add up to 0, 14, 14, 24, 29, 37 and 43. Queuing ends at 4 and downloading
  // at 24, so 14 is half of the download; from 24 on each stop falls exactly on the end of a
  // phase, where the next one already shows.
  expect(steps).toEqual([
    'queued 0',
    'downloading 50',
    'downloading 50',
    'verifying 0',
    'installing 0',
    'restarting 0',
    'succeeded',
  ])
  expect((await call('GET /devices/21')).data).toMatchObject({ versionName: '3.9.0' })
})

it('begins a planned update at its time, and forgets one that is withdrawn before', async () => {
  const plan = async () =>
    (await call('POST /devices/21/app-update', { releaseId, scheduledAt: inHours(8) })).data
  const { request } = await plan()
  // Withdrawing the first plan is what makes room for the second, as an open request refuses
  // another.
  expect((await call(`DELETE /devices/21/app-update/${request?.id}`)).data.request).toBeNull()
  const later = (await plan()).request?.id
  // Ten seconds after the planned time, 4 have gone to queuing and 6 of 20 to the download, hence
  // 30. From there on it can no longer be withdrawn.
  await wait(8 * 3600 + 10)
  expect(await seen()).toBe('downloading 30')
  expect(await call(`DELETE /devices/21/app-update/${later}`)).toMatchObject({
    status: 409,
    data: { errorCode: 'update_not_cancellable' },
  })
})

// 31 days is just beyond the 30 that a plan may reach ahead.
it.each([
  [21, { releaseId: 'display-3.8.2' }, 'release_changed'],
  [21, { releaseId, scheduledAt: inHours(31 * 24) }, 'invalid_schedule'],
  [25, { releaseId }, 'update_unsupported'],
  [31, { releaseId }, 'device_not_found'],
])('refuses to update display %i with %o', async (id, body, errorCode) => {
  const answer = await call(`POST /devices/${id}/app-update`, body)
  expect(answer.data).toMatchObject({ errorCode })
  expect(answer.status).toBeGreaterThanOrEqual(400)
})

it('lets an update fail as it is told to', async () => {
  // Must come before the request, because an update takes its outcome along when it is made.
  await phone.call('POST /service/switches', { feature: 'updateOutcome', value: 'install_failed' })
  await call('POST /devices/21/app-update', { releaseId })
  // The installation would end after 37 seconds, so 60 are enough to see the failure. The version
  // has not changed, and the release is offered again.
  await wait(60)
  expect((await call('GET /devices/21/app-update')).data).toMatchObject({
    availability: 'available',
    request: null,
    lastResult: { phase: 'failed', errorCode: 'install_failed' },
  })
})
