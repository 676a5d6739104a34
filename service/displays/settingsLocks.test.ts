import { beforeEach, expect, it, vi } from 'vitest'
import type { SettingsLock } from '@/device-care/passcodes/settingsLock'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const WINDOW = 21
const ENTRANCE = 22
const COUNTER = 23
const call = <T = SettingsLock>(request: string, body?: unknown) => phone.call<T>(request, body, token)
const read = async (display: number) => (await call(`GET /devices/${display}/settings-lock`)).data
const change = (display: number, body: object) => call(`PUT /devices/${display}/settings-lock/password`, body)
const wait = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })
/** Its HTTP status and what the app calls it. */
async function refusal(answer: ReturnType<typeof call>) {
  const { status, data } = (await answer) as { status: number; data: unknown }
  return `${status} ${(data as { errorCode?: string } | null)?.errorCode}`
}

const setting = { enabled: true, password: '11223344' }

it('has a passcode once the display has confirmed it, which leaves the revision', async () => {
  const waiting = { revision: 1, enabled: false, pending: { enabled: true, source: 'merchant' } }
  expect((await change(ENTRANCE, { ...setting, expectedRevision: 0 })).data).toMatchObject(waiting)
  expect(await refusal(change(ENTRANCE, { ...setting, expectedRevision: 1 }))).toBe('409 settings_pending')
  await wait(5)
  expect(await read(ENTRANCE)).toMatchObject({ revision: 1, enabled: true, pending: null })
  expect(await refusal(change(ENTRANCE, { ...setting, expectedRevision: 0 }))).toBe('409 settings_changed')
})

it('waits for a display without a connection, and can be withdrawn until then', async () => {
  const off = { enabled: false, expectedRevision: 1, accountPassword: 'sovella-demo-1' }
  await change(COUNTER, off)
  await wait(60)
  expect(await read(COUNTER)).toMatchObject({ enabled: true, pending: { enabled: false }, online: false })
  const withdraw = (revision: number) =>
    call(`DELETE /devices/${COUNTER}/settings-lock/pending?expectedRevision=${revision}`)
  expect(await refusal(withdraw(1))).toBe('409 settings_changed')
  expect((await withdraw(2)).data).toMatchObject({ enabled: true, pending: null })
  expect(await refusal(withdraw(3))).toBe('409 settings_not_pending')
  await change(COUNTER, { ...off, expectedRevision: 3 })
  await phone.call('POST /service/displays', { id: COUNTER, online: true })
  await wait(5)
  expect(await read(COUNTER)).toMatchObject({ enabled: false, pending: null })
})

it('checks no passcode for a while after five wrong ones, and goes on taking the account’s password', async () => {
  const guess = () => refusal(change(WINDOW, { ...setting, expectedRevision: 1, currentPassword: '000000' }))
  const answers = [await guess(), await guess(), await guess(), await guess(), await guess()]
  expect(answers).toEqual([...Array(4).fill('422 settings_password_invalid'), '423 settings_locked'])
  expect((await read(WINDOW)).lockedUntil).not.toBeNull()
  const right = { ...setting, expectedRevision: 1, currentPassword: '258036' }
  expect(await refusal(change(WINDOW, right))).toBe('423 settings_locked')
  const owner = { ...setting, expectedRevision: 1, accountPassword: 'wrong' }
  expect(await refusal(change(WINDOW, owner))).toBe('422 account_password_invalid')
  expect((await change(WINDOW, { ...owner, accountPassword: 'sovella-demo-1' })).status).toBe(200)
})

it.each([
  [WINDOW, { ...setting, expectedRevision: 1 }, '400 invalid_settings_change'],
  [ENTRANCE, { enabled: false, expectedRevision: 0 }, '409 settings_unchanged'],
  [ENTRANCE, { enabled: true, password: '12ab', expectedRevision: 0 }, '400 invalid_settings_password'],
  [999, { ...setting, expectedRevision: 0 }, '404 device_not_found'],
])('display %i refuses %o', async (display, body, reason) => {
  expect(await refusal(change(display, body))).toBe(reason)
})

it('takes a new passcode without proof from a display that is forgetting its old one', async () => {
  token = (await phone.signIn('harbour.mall', 'sovella-demo-3')).accessToken
  const locks = (await call<SettingsLock[]>('GET /devices/settings-locks')).data
  const releasing = locks.find(({ pending }) => pending?.source === 'unbind')
  expect(releasing).toMatchObject({ enabled: true, online: false })
  const answer = await change(releasing?.deviceId ?? 0, { ...setting, expectedRevision: releasing?.revision })
  expect(answer.data.pending).toEqual({ enabled: true, source: 'merchant' })
  expect(locks.filter(({ supported }) => !supported)).toHaveLength(5)
})
