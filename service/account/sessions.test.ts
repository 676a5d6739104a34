/*
 * Checks how sessions begin, age, are renewed and end, and how profile edits are guarded. Time is
 * moved by posting seconds to the clock of the service, so no test really waits. Answers carry two
 * codes: most refusals come with HTTP 200 and a code in the body, and the tests look at both where
 * the app depends on the difference.
 */
import { beforeEach, expect, it } from 'vitest'
import type { AuthTokens } from '@/core/stores/user'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
beforeEach(() => {
  phone = startService()
})

it('signs in by user name or e-mail, and refuses a wrong password without ending a session', async () => {
  for (const username of ['mei.noodles', 'Mei.Noodles@example.com']) {
    expect((await phone.signIn(username)).user).toMatchObject({ nickname: 'Mei', hasPassword: true })
  }
  const refusal = await phone.call('POST /auth/login', { username: 'mei.noodles', password: 'wrong' })
  // The HTTP status stays 200 because the app takes an HTTP 401 as the end of its session, and a
  // mistyped password must not sign anybody out.
  expect(refusal).toMatchObject({ status: 200, code: 400, data: { reason: 'wrong_password' } })
  expect(refusal.message).toMatch(/incorrect/)
})

it('lets an access token run out after 15 minutes and gives new ones for the refresh token', async () => {
  const { accessToken, refreshToken } = await phone.signIn()
  // An access token lives for 15 × 60 = 900 seconds, so 901 is just past its end, while the
  // refresh token is still good.
  await phone.call('POST /service/clock', { forward: 901 })
  expect(await phone.call('GET /auth/profile', undefined, accessToken)).toMatchObject({
    status: 200,
    code: 401,
  })
  const renewed = (await phone.call<AuthTokens>('POST /auth/refresh', { refreshToken }, accessToken)).data
  expect(renewed.refreshToken).not.toBe(refreshToken)
  expect(await phone.call('GET /auth/profile', undefined, renewed.accessToken)).toMatchObject({ code: 0 })
  // The replaced refresh token is taken for 60 seconds after the renewal. One second later it is
  // neither the current nor the previous one.
  await phone.call('POST /service/clock', { forward: 61 })
  expect(await phone.call('POST /auth/refresh', { refreshToken })).toMatchObject({ code: 401 })
})

it('ends the older session when the account signs in on another device', async () => {
  const first = await phone.signIn()
  await phone.signIn()
  // The older session is marked and not removed, which is why it gets this reason and HTTP 401
  // instead of a plain expiry.
  expect(await phone.call('GET /auth/profile', undefined, first.accessToken)).toMatchObject({
    status: 401,
    data: { reason: 'signed_in_elsewhere' },
  })
})

it('keeps a profile edit that another one overtook from overwriting it', async () => {
  const { accessToken, user } = await phone.signIn()
  const edit = { nickname: 'Auntie Mei', expectedProfileVersion: user.profileVersion }
  expect((await phone.call('PUT /auth/profile', edit, accessToken)).data).toMatchObject({
    nickname: 'Auntie Mei',
  })
  // The first edit raised the profile version, so sending the same expected version again is a
  // conflict, even though the nickname is the same.
  expect(await phone.call('PUT /auth/profile', edit, accessToken)).toMatchObject({
    code: 409,
    data: { reason: 'profile_conflict' },
  })
})

it.each([
  { timezone: 'Hong Kong' },
  { locale: 'zh' },
  { nickname: ' Mei' },
  { email: 'mei@noodles.example', timezone: 'UTC' },
])('leaves a profile as it is when told %o', async (change) => {
  const phone = startService()
  const { accessToken, user } = await phone.signIn()
  expect(await phone.call('PUT /auth/profile', change, accessToken)).toMatchObject({ code: 400 })
  // Comparing the whole user also covers the profile version, and in the last case shows that
  // neither of the two fields was stored.
  expect((await phone.call('GET /auth/profile', undefined, accessToken)).data).toEqual(user)
})
