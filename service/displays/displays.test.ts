/*
 * Checks displays as the app sees them: what plays at which time, how a task reaches the screen,
 * and how a new display is looked up and bound. Tests move the service clock instead of waiting,
 * and each has a new service, so bindings and switches do not carry over. Displays, stores and
 * codes come from the world the service starts with.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  // Only `wait` lets time pass, however busy the machine is.
  vi.useFakeTimers({ toFake: ['Date'] })
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)
/**
 * Moves the service clock and then signs in again, so later calls carry a token issued at the new
 * time.
 */
async function wait(seconds: number) {
  await phone.call('POST /service/clock', { forward: seconds })
  token = (await phone.signIn()).accessToken
}

interface Schedule {
  ad: { name: string }
  status: string
  delivery: { stage?: string; playing: boolean; state: string; lastPlaying?: { itemIndex: number } }
}
const schedules = async (display: number) =>
  (await call<Schedule[]>(`GET /devices/${display}/schedules`)).data
/**
 * Gives names, not a single value, so two ads playing at once would fail the comparison.
 */
const onScreen = async () =>
  (await schedules(21)).filter(({ delivery }) => delivery.playing).map(({ ad }) => ad.name)

it('plays lunch now, the tea-time set next, and lunch again after it', async () => {
  expect(await onScreen()).toEqual(['Beef noodles, lunch'])
  expect((await call(`GET /devices/21/schedule-summary`)).data).toMatchObject({
    kind: 'current',
    schedule: { ad: { name: 'Beef noodles, lunch' }, delivery: { lastPlaying: { itemIndex: 1 } } },
  })
  // Yesterday's tea time was on screen, so nothing is on its way.
  expect((await schedules(21)).map(({ delivery }) => delivery.state)).toEqual(['played', 'played'])
  // Two hours on, the tea-time set has taken over; 4.5 hours after the start it is over and lunch
  // is back.
  await wait(2 * 3600)
  expect(await onScreen()).toEqual(['Tea time set'])
  await wait(2.5 * 3600)
  expect(await onScreen()).toEqual(['Beef noodles, lunch'])
})

it('keeps the shop alive for as long as its world is kept', async () => {
  // Twenty whole days and the same two hours as above, so the same time of day must show the same
  // ad.
  await wait(20 * 86_400 + 2 * 3600)
  expect(await onScreen()).toEqual(['Tea time set'])
  // The heartbeat has to move along with the service's time: after twenty days it may be less than
  // one day old.
  const { lastHeartbeat } = (await call<{ lastHeartbeat: string }>('GET /devices/23')).data
  const { time } = (await phone.call<{ time: string }>('GET /service/status')).data
  expect(Date.parse(time) - Date.parse(lastHeartbeat)).toBeLessThan(86_400_000)
})

it('carries a task to a display step by step', async () => {
  const seen: string[] = []
  // Waits are added up, so the task is looked at after 0, 3, 5, 10, 13 and 18 seconds.
  for (const seconds of [0, 3, 2, 5, 3, 5]) {
    await wait(seconds)
    const [task] = await schedules(24)
    // The dash stands for a task that has not reported a stage yet, as at the very beginning.
    seen.push(`${task?.delivery.state} ${task?.delivery.stage ?? '-'}`)
  }
  expect(seen).toEqual([
    'dispatching -',
    'dispatching received',
    'dispatching preparing',
    'dispatching verified',
    'dispatching applied',
    'played playing',
  ])
})

// One code for each answer a lookup can give.
it.each([
  ['NEW-LANDSCAPE', { status: 'bindable', orientation: 'landscape', screenResolution: '1920x1080' }],
  ['NOT-REGISTERED', { status: 'not_registered' }],
  ['HM-1001', { status: 'bound' }],
  ['SV-7K2M9A', { status: 'bound_to_you', storeName: 'Nathan Road' }],
  ['NOBODY', { status: 'not_found' }],
])('looks the display %s up', async (code, found) => {
  expect((await call(`GET /devices/lookup?code=${code}`)).data).toMatchObject(found)
})

it('registers a new display some seconds after it first comes online', async () => {
  const status = async () =>
    (await call<{ status: string }>('GET /devices/lookup?code=NEW-OFFLINE')).data.status
  const seen = [await status()]
  await phone.call('POST /service/displays', { id: 37, online: true })
  // Asked right after connecting, with no time passed, it must still be unknown; five seconds
  // later it can be bound.
  seen.push(await status())
  await wait(5)
  expect([...seen, await status()]).toEqual(['not_registered', 'not_registered', 'bindable'])
})

/**
 * A valid set of details on which the tests below build, each changing what it needs.
 */
const details = { name: 'Door', storeId: 11, orientation: 'landscape', placement: '' }

it('binds a display with the attempt that was started for it', async () => {
  const uniqueCode = 'NEW-LANDSCAPE'
  const attempt = await call<{ attemptId: string }>('POST /devices/binding-attempts', { uniqueCode })
  // A function, because it is sent twice: the first call gives the display an owner, and the
  // second is refused for that reason.
  const bind = () => call('POST /devices/bind', { ...details, uniqueCode, attemptId: attempt.data.attemptId })
  expect((await bind()).data).toMatchObject({ name: 'Door', storeId: 11, status: 'online' })
  expect(await bind()).toMatchObject({ status: 409, data: { errorCode: 'device_already_bound' } })
})

// Each row spoils one thing in an otherwise valid request. The blank name fails the check of the
// body itself, which is answered with HTTP 200 and the code inside, whereas the other four are
// real HTTP errors.
it.each([
  [{ uniqueCode: 'CODE-CHANGES' }, { status: 404, data: { errorCode: 'device_not_found' } }],
  [{ uniqueCode: 'TAKEN-MEANWHILE' }, { status: 409, data: { errorCode: 'device_already_bound' } }],
  [{ storeId: 13 }, { status: 404, data: { errorCode: 'store_not_found' } }],
  [{ attemptId: 'made up' }, { status: 400, data: { errorCode: 'invalid_binding' } }],
  [{ name: ' ' }, { status: 200, code: 400 }],
])('refuses to bind with %o', async (change, refusal) => {
  expect(await call('POST /devices/bind', { ...details, uniqueCode: 'NEW-PLAIN', ...change })).toMatchObject(
    refusal,
  )
})

it('refuses another display when the plan has no slot left', async () => {
  // Lowers the limit to what the account already uses, so that one more display is too many.
  await phone.call('POST /service/switches', { feature: 'deviceSlots', value: 5 })
  const refusal = await call('POST /devices/bind', { ...details, uniqueCode: 'NEW-PLAIN' })
  expect(refusal).toMatchObject({ status: 200, code: 403 })
})
