import { beforeEach, expect, it } from 'vitest'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
beforeEach(() => {
  phone = startService()
})

const form = { username: 'tea.house', password: 'oolong-88', email: 'tea@example.com' }
const wait = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })
const lastCode = async () =>
  (await phone.call<{ code: string }[]>('GET /service/codes')).data[0]?.code ?? 'no code was sent'
const register = async (body: object = form) =>
  (await phone.call<{ challengeId: string }>('POST /auth/register/code', body)).data?.challengeId
const verify = (challengeId: string, code: string) =>
  phone.call('POST /auth/register/verify', { challengeId, code })

it('makes an account and signs it in once the code comes back', async () => {
  const challengeId = await register()
  expect(await verify(challengeId, await lastCode())).toMatchObject({
    code: 0,
    data: { user: { username: 'tea.house', email: 'tea@example.com', emailVerified: true } },
  })
  expect((await phone.signIn('tea.house', 'oolong-88')).user.nickname).toBe('tea.house')
})

const wrong = (code: string) => (code === '111111' ? '222222' : '111111')

it('takes a right code again for a minute, in case its answer was lost', async () => {
  const challengeId = await register()
  const code = await lastCode()
  const first = await verify(challengeId, code)
  await wait(59)
  const { user } = (first as { data: { user: object } }).data
  expect(await verify(challengeId, code)).toMatchObject({ code: 0, data: { user } })
  expect(await verify(challengeId, wrong(code))).toMatchObject({ data: { reason: 'gone' } })
  await wait(1)
  expect(await verify(challengeId, code)).toMatchObject({ data: { reason: 'gone' } })
})

it('tells how many attempts remain, locks the code after five and takes a new one later', async () => {
  const challengeId = await register()
  const code = await lastCode()
  for (const attemptsRemaining of [4, 3, 2, 1]) {
    expect(await verify(challengeId, wrong(code))).toMatchObject({
      data: { reason: 'invalid', attemptsRemaining },
    })
  }
  expect(await verify(challengeId, wrong(code))).toMatchObject({ data: { reason: 'locked' } })
  expect(await verify(challengeId, code)).toMatchObject({ data: { reason: 'locked' } })
  expect(await phone.call('POST /auth/register/resend', { challengeId })).toMatchObject({
    code: 429,
    data: { retryAfterSeconds: 60 },
  })
  await wait(61)
  const again = await phone.call<{ challengeId: string }>('POST /auth/register/resend', { challengeId })
  expect(await verify(again.data.challengeId, await lastCode())).toMatchObject({ code: 0 })
})

it('refuses what cannot become an account', async () => {
  const taken = { ...form, username: 'Mei.Noodles' }
  expect(await phone.call('POST /auth/register/code', taken)).toMatchObject({ code: 409 })
  for (const change of [{ password: 'letters' }, { username: 'tea@example.com' }]) {
    expect(await phone.call('POST /auth/register/code', { ...form, ...change })).toMatchObject({ code: 400 })
  }
  const challengeId = await register()
  await wait(901)
  expect(await verify(challengeId, await lastCode())).toMatchObject({ data: { reason: 'expired' } })
  await phone.call('POST /auth/register/cancel', { challengeId })
  expect(await verify(challengeId, await lastCode())).toMatchObject({ data: { reason: 'gone' } })
})

it('resets a forgotten password, and says nothing about addresses without an account', async () => {
  const forgot = (email: string) => phone.call('POST /auth/password/forgot', { email })
  expect(await forgot('nobody@example.com')).toEqual(await forgot('mei.noodles@example.com'))

  const answer = { email: 'mei.noodles@example.com', code: await lastCode() }
  const verified = await phone.call<{ resetToken: string }>('POST /auth/password/verify', answer)
  const reset = { resetToken: verified.data.resetToken, newPassword: 'new-noodles-1' }
  expect(await phone.call('POST /auth/password/reset', reset)).toMatchObject({ code: 0 })
  expect((await phone.signIn('mei.noodles', 'new-noodles-1')).user.id).toBe(1)
  expect(await phone.call('POST /auth/password/reset', reset)).toMatchObject({ data: { reason: 'expired' } })
})

it('signs in with a social identity, unless its e-mail address belongs to an account already', async () => {
  const login = (idToken: string) =>
    phone.call('POST /auth/oauth/login', { provider: 'google', idToken, platform: 'web' })
  expect(await login('devmock:google:g1|cafe@example.com|Cafe')).toMatchObject({
    data: { user: { nickname: 'Cafe', hasPassword: false } },
  })
  expect(await login('devmock:google:g2|mei.noodles@example.com|')).toMatchObject({
    data: { reason: 'email_exists', maskedEmail: 'm***@example.com' },
  })
})
