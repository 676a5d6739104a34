import { effectScope } from 'vue'
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { requestPasswordReset, resetPassword, verifyPasswordResetCode } from './api'
import { useForgotPassword, type RecoveryStage } from './useForgotPassword'

vi.mock('./api')

const envelope = <T>(data: T) => ({ code: 0, message: '', data })
const refused = (data: object, code = 400) => new ApiError('', { code, data })
const noAnswer = new ApiError('', { isTransportError: true })
const gatewayTimeout = new ApiError('', { isTransportError: true, response: { status: 504, data: '' } })
const after = <T>(seconds: number, answer: T) =>
  new Promise<T>((resolve) => setTimeout(resolve, seconds * 1000, answer))
const sent = envelope({ resendAfterSeconds: 60, expiresInSeconds: 900 })

let scope = effectScope()

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers()
  vi.spyOn(apiClient, 'get').mockResolvedValue(envelope({ enabled: true }))
  vi.mocked(requestPasswordReset).mockResolvedValue(sent)
  vi.mocked(verifyPasswordResetCode).mockResolvedValue(
    envelope({ resetToken: 'proof', expiresInSeconds: 600 }),
  )
  vi.mocked(resetPassword).mockResolvedValue(envelope(null))
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

async function flowAt(stage: RecoveryStage) {
  const flow = scope.run(useForgotPassword)
  if (!flow) throw new Error('The scope has ended')
  flow.start(stage === 'choose' ? undefined : 'identify')
  await flushPromises()
  flow.form.email = ' mei@shop.hk '
  if (stage === 'waiting' || stage === 'password') await flow.sendCode()
  flow.form.code = '123456'
  if (stage === 'password') await flow.verifyCode()
  Object.assign(flow.form, { password: 'noodles-1', confirm: 'noodles-1' })
  return flow
}

it('leads from the address over the code to a new password', async () => {
  const flow = await flowAt('password')
  await flow.submit()
  expect(requestPasswordReset).toHaveBeenCalledWith('mei@shop.hk')
  expect(verifyPasswordResetCode).toHaveBeenCalledWith('mei@shop.hk', '123456')
  expect(resetPassword).toHaveBeenCalledWith({ resetToken: 'proof', newPassword: 'noodles-1' })
  expect(flow).toMatchObject({ stage: 'done', form: { code: '', password: '', confirm: '' } })
})

it.each([
  ['yes', async () => envelope({ enabled: true }), 'enabled'],
  ['"true" as text', async () => envelope({ enabled: 'true' }), 'disabled'],
  ['nothing', () => Promise.reject(noAnswer), 'disabled'],
])('when the service answers %s, recovery by e-mail is %3$s', async (_, answer, status) => {
  vi.mocked(apiClient.get).mockImplementation(answer)
  expect((await flowAt('identify')).status).toBe(status)
})

it.each([
  ['too early', refused({ retryAfterSeconds: 125 }, 429), { key: 'login.tooFrequentMin', params: { n: 3 } }],
  ['without a reason', refused({}), { key: 'login.sendFailed' }],
  ['by the network', noAnswer, { key: 'login.networkFailed' }],
])('a request refused %s keeps the address and says why', async (_, error, formError) => {
  vi.mocked(requestPasswordReset).mockRejectedValue(error)
  const flow = await flowAt('identify')
  await flow.sendCode()
  expect(flow).toMatchObject({
    stage: 'identify',
    sending: false,
    formError,
    form: { email: ' mei@shop.hk ' },
  })
})

it('asks for the code that came although the answer to its request got lost', async () => {
  const flow = await flowAt('identify')
  vi.mocked(requestPasswordReset).mockRejectedValueOnce(noAnswer)
  await flow.sendCode()
  vi.mocked(requestPasswordReset).mockRejectedValueOnce(refused({ retryAfterSeconds: 50 }, 429))
  await flow.sendCode()
  expect(flow).toMatchObject({ stage: 'waiting', countdown: 50, sentTo: 'mei@shop.hk', formError: null })
})

it('says nothing about a refused request when e-mail has been switched off meanwhile', async () => {
  const flow = await flowAt('identify')
  vi.mocked(apiClient.get).mockResolvedValue(envelope({ enabled: false }))
  vi.mocked(requestPasswordReset).mockRejectedValue(refused({}))
  await flow.sendCode()
  expect(flow).toMatchObject({ status: 'disabled', formError: null })
  // No stage is in sight, so the first step back leads out.
  expect(flow.back()).toBe('login')
})

it.each([
  ['a wrong one', refused({ reason: 'invalid', attemptsRemaining: 3 }), 'waiting', '', 'login.codeWrong'],
  ['the fifth wrong one', refused({ reason: 'locked' }), 'locked', '', undefined],
  ['an old one', refused({ reason: 'expired' }), 'expired', '', undefined],
  ['one that gets no answer', noAnswer, 'waiting', '123456', 'login.networkFailed'],
])('of the codes, %s leads on as it should', async (_, error, stage, code, key) => {
  vi.mocked(verifyPasswordResetCode).mockRejectedValue(error)
  const flow = await flowAt('waiting')
  await flow.verifyCode()
  expect(flow).toMatchObject({ stage, form: { code }, formError: key ? { key } : null })
})

it.each([
  ['the proof has run out', refused({ reason: 'expired' }), 'expired', undefined],
  ['no answer comes', noAnswer, 'password', 'login.networkFailedReset'],
  ['a gateway gives up', gatewayTimeout, 'password', 'login.resetMayBeDone'],
])('a password is not changed when %s', async (_, error, stage, key) => {
  vi.mocked(resetPassword).mockRejectedValue(error)
  const flow = await flowAt('password')
  await flow.submit()
  expect(flow).toMatchObject({ stage, form: { password: '', confirm: '' }, formError: key ? { key } : null })
})

it.each([
  [{ password: '', confirm: 'x' }, { password: 'login.errPassword' }],
  [{ password: 'noodles!', confirm: '' }, { password: 'login.errNewPasswordRule' }],
  [{ password: 'noodles-1', confirm: 'noodles-2' }, { confirm: 'login.errConfirm' }],
])('never sends the new password %o', async (typed, errors) => {
  const flow = await flowAt('password')
  Object.assign(flow.form, typed)
  await flow.submit()
  expect(flow.errors).toEqual(errors)
  expect(resetPassword).not.toHaveBeenCalled()
})

it('believes a change that was under way when the time ran out, and nothing leads away meanwhile', async () => {
  vi.mocked(resetPassword).mockImplementation(() => after(601, envelope(null)))
  const flow = await flowAt('password')
  const submitted = flow.submit()
  expect(flow.back()).toBeUndefined()
  expect(flow.stage).toBe('password')
  vi.advanceTimersByTime(600_000)
  expect(flow.stage).toBe('expired')
  vi.advanceTimersByTime(1000)
  await submitted
  expect(flow.stage).toBe('done')
})

it('says that a password may be set whose answer got lost', async () => {
  vi.mocked(resetPassword)
    .mockRejectedValueOnce(noAnswer)
    .mockRejectedValue(refused({ reason: 'expired' }))
  const flow = await flowAt('password')
  await flow.submit()
  Object.assign(flow.form, { password: 'noodles-1', confirm: 'noodles-1' })
  await flow.submit()
  expect([flow.stage, flow.formError]).toEqual(['expired', { key: 'login.resetMayBeDone' }])
})

it('stays in the help when the answer to an earlier request comes', async () => {
  vi.mocked(requestPasswordReset).mockImplementation(() => after(1, sent))
  const flow = await flowAt('identify')
  const requested = flow.sendCode()
  flow.openHelp()
  vi.advanceTimersByTime(1000)
  await requested
  expect(flow).toMatchObject({ stage: 'help', sending: false })
  flow.back()
  expect(flow.stage).toBe('identify')
})

it('keeps the wait for another code on every way back, and no secret', async () => {
  const flow = await flowAt('waiting')
  expect(flow.back()).toBeUndefined()
  expect(flow).toMatchObject({ stage: 'identify', countdown: 60, form: { email: ' mei@shop.hk ', code: '' } })
  expect(flow.back()).toBeUndefined()
  expect(flow.back()).toBe('login')
  flow.start()
  expect(flow).toMatchObject({ stage: 'choose', countdown: 60 })
})
