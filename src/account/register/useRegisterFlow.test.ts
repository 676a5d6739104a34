import { effectScope } from 'vue'
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { cancelRegisterChallenge, resendRegisterCode, sendRegisterCode, verifyRegisterCode } from './api'
import { useRegisterFlow } from './useRegisterFlow'

vi.mock('./api')

const form = { username: 'kam.lee', password: 'noodles-1', email: 'kam@bakery.hk' }
const envelope = <T>(data: T) => ({ code: 0, message: '', data })
const challenge = (challengeId: string) =>
  envelope({ challengeId, resendAfterSeconds: 60, expiresInSeconds: 900 })
const refused = (data: object, code = 400, message = '') => new ApiError(message, { code, data })
const noAnswer = new ApiError('', { isTransportError: true })

const onRestart = vi.fn()
let scope = effectScope()

beforeEach(() => {
  vi.resetAllMocks()
  vi.useFakeTimers()
  vi.mocked(sendRegisterCode).mockResolvedValueOnce(challenge('first')).mockResolvedValue(challenge('next'))
  vi.mocked(cancelRegisterChallenge).mockRejectedValue(noAnswer)
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

async function startedFlow() {
  const flow = scope.run(() => useRegisterFlow(onRestart))
  if (!flow) throw new Error('The scope has ended')
  await flow.start(form)
  flow.code = '123456'
  return flow
}

it.each([
  ['a wrong code', refused({ reason: 'invalid', attemptsRemaining: 4 }), 'waiting', '', 'login.codeWrong'],
  ['the fifth wrong code', refused({ reason: 'locked' }), 'locked', '', undefined],
  ['an old code', refused({ reason: 'expired' }), 'expired', '', undefined],
  ['no answer', noAnswer, 'waiting', '123456', 'login.networkFailed'],
])(
  'after %s the step says so, and keeps only what may still be right',
  async (_, error, stage, code, key) => {
    vi.mocked(verifyRegisterCode).mockRejectedValue(error)
    const flow = await startedFlow()
    expect(await flow.verify()).toBeUndefined()
    expect(flow).toMatchObject({ stage, code, busy: false, formError: key ? { key } : null })
  },
)

it.each([
  ['the service knows no such code', refused({ reason: 'gone' }, 400, 'Start again.')],
  ['the name was taken meanwhile', refused({}, 409, 'Start again.')],
])('when %s, the form comes back with its words', async (_, error) => {
  vi.mocked(verifyRegisterCode).mockRejectedValue(error)
  const flow = await startedFlow()
  await flow.verify()
  expect(flow.stage).toBe('form')
  expect(onRestart).toHaveBeenCalledWith({ text: 'Start again.' })
  await flow.start(form)
  expect(sendRegisterCode).toHaveBeenLastCalledWith({ ...form, previousChallengeId: undefined })
})

it('says that an account may stand whose answer got lost', async () => {
  vi.mocked(verifyRegisterCode)
    .mockRejectedValueOnce(noAnswer)
    .mockRejectedValue(refused({ reason: 'gone' }))
  const flow = await startedFlow()
  await flow.verify()
  await flow.verify()
  expect(onRestart).toHaveBeenCalledWith({ key: 'login.registerMayBeDone' })
})

it.each(['12345', '12345a', ''])('never sends %j as a code', async (code) => {
  const flow = await startedFlow()
  flow.code = code
  await flow.verify()
  expect(flow.codeError).toBe('login.errCode')
  expect(verifyRegisterCode).not.toHaveBeenCalled()
})

it('names the registration that was given up, once, and keeps the wait for another code', async () => {
  const flow = await startedFlow()
  flow.changeEmail()
  expect([flow.stage, flow.countdown]).toEqual(['form', 60])
  await flow.start(form)
  expect(sendRegisterCode).toHaveBeenLastCalledWith({ ...form, previousChallengeId: 'first' })
  flow.reset()
  await flow.start(form)
  expect(sendRegisterCode).toHaveBeenLastCalledWith({ ...form, previousChallengeId: undefined })
})

it('drops an answer that comes back after the e-mail address is changed', async () => {
  vi.mocked(verifyRegisterCode).mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve, 1000, envelope({}))),
  )
  const flow = await startedFlow()
  const result = flow.verify()
  flow.changeEmail()
  vi.advanceTimersByTime(1000)
  expect(await result).toBeUndefined()
  expect(flow.stage).toBe('form')
})

it('asks for a new code when the wait is over, even after the old one ran out', async () => {
  vi.mocked(resendRegisterCode)
    .mockRejectedValueOnce(refused({ retryAfterSeconds: 125 }, 429))
    .mockResolvedValue(challenge('resent'))
  const flow = await startedFlow()
  await flow.resend()
  expect(resendRegisterCode).not.toHaveBeenCalled()

  vi.advanceTimersByTime(900_000)
  expect(flow).toMatchObject({ stage: 'expired', code: '' })
  await flow.resend()
  expect(flow).toMatchObject({
    stage: 'expired',
    countdown: 125,
    formError: { key: 'login.tooFrequentMin', params: { n: 3 } },
  })
  vi.advanceTimersByTime(125_000)
  await flow.resend()
  flow.code = '123456'
  void flow.verify()
  await flushPromises()
  expect(flow.stage).toBe('waiting')
  expect(verifyRegisterCode).toHaveBeenCalledWith('resent', '123456')
})
