/*
 * Runs the security routes of a signed-in account against a service that is started anew for each
 * test. The shared call helper reads token at the moment of each request, so a test changes
 * sessions by assigning a new access token to it. That is needed after every answer that issues
 * tokens, because the previous access token stops working at once. The tests cover changing and
 * setting a password, unlinking a provider and deleting an account.
 */
import { beforeEach, expect, it } from 'vitest'
import type { AuthTokens } from '@/core/stores/user'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})
const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)

it('changes a password for the right old one and goes on with new tokens', async () => {
  const { accessToken, refreshToken } = await phone.signIn()
  token = accessToken
  const change = { oldPassword: 'wrong', newPassword: 'new-noodles-1' }
  expect(await call('PUT /auth/password', change)).toMatchObject({ code: 400 })
  const renewed = await call<AuthTokens>('PUT /auth/password', { ...change, oldPassword: 'sovella-demo-1' })
  // The change replaced the access token of this very session, so the profile can only be read
  // with the one from the answer.
  token = renewed.data.accessToken
  expect(await call('GET /auth/profile')).toMatchObject({ code: 0 })
  // A phone whose other calls met the change before its answer came renews its tokens with what it has.
  expect(await call('POST /auth/refresh', { refreshToken })).toMatchObject({ code: 0 })
})

it('keeps the last way into an account', async () => {
  // The token splits at its bars into the subject a1, an empty e-mail and the name Tea. With no
  // e-mail there is no clash with another account, and the login creates one whose only way in is
  // Apple.
  const credential = { provider: 'apple', idToken: 'devmock:apple:a1||Tea', platform: 'ios' }
  const login = await phone.call<AuthTokens>('POST /auth/oauth/login', credential)
  token = login.data.accessToken
  const unlink = () => call('DELETE /auth/oauth/identities/apple')
  expect(await unlink()).toMatchObject({ code: 409 })
  // Once a password exists, the same unlink call that was refused with 409 goes through and leaves
  // no identity at all.
  token = (await call<AuthTokens>('POST /auth/password/set', { newPassword: 'oolong-88' })).data.accessToken
  expect(await unlink()).toMatchObject({ code: 0, data: { identities: [], hasPassword: true } })
})

it('schedules the deletion of an account for its proven owner, who can still cancel it', async () => {
  const { devCode } = (await call<{ devCode: string }>('POST /auth/account/deletion/code')).data
  const proof = await call<{ verificationToken: string }>('POST /auth/account/deletion/verify', {
    code: devCode,
  })
  const request = (verificationToken: string) => call('POST /auth/account/deletion', { verificationToken })
  expect(await request('made up')).toMatchObject({ data: { reason: 'verification_expired' } })
  expect(await request(proof.data.verificationToken)).toMatchObject({ code: 0 })
  // Scheduling the deletion ends the session that asked for it, yet signing in again still works
  // and is how the owner gets to cancel.
  expect(await call('GET /auth/profile')).toMatchObject({ code: 401 })

  const { accessToken, user } = await phone.signIn()
  expect(user.deletionScheduledAt).toBeTruthy()
  token = accessToken
  await call('POST /auth/account/deletion/cancel')
  expect((await call('GET /auth/account/deletion')).data).toMatchObject({
    status: 'none',
    lastUser: true,
    devices: 5,
    openTasks: 7,
  })
})

it('leaves the shop of a deleted account to its colleagues', async () => {
  token = (await phone.signIn('harbour.mall', 'sovella-demo-3')).accessToken
  // The counterpart of the test above, whose account was the last user of its shop: here two
  // others remain.
  expect((await call('GET /auth/account/deletion')).data).toMatchObject({ lastUser: false, otherUsers: 2 })
})
