import { flushPromises } from '@vue/test-utils'
import { showToast } from 'vant'
import { beforeEach, expect, it, vi } from 'vitest'
import { AI_CONSENT_VERSION } from '@/core/http/aiConsentVersion'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { openKitDialog } from '@/ui/dialog/kitDialog'
import { getAIConsent, recordAIConsent } from '../api'
import { fetchAIConsentStatus, getAIConsentSnapshot, isAIConsentOff, recordAIConsentChoice } from './consent'
import { ensureAIConsent, handleAIConsentRequired, requireAIConsent } from './gate'
import {
  acceptAIConsentPrompt,
  aiConsentPromptState,
  closeAIConsentPrompt,
  declineAIConsentPrompt,
} from './prompt'

vi.mock('../api')
vi.mock('@/ui/dialog/kitDialog')
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))

const envelope = (data: unknown) => ({ code: 0, message: '', data })
const status = (state: string, version = AI_CONSENT_VERSION) => envelope({ version, state, decision: null })
const notFound = new ApiError('', { isTransportError: true, response: { status: 404, data: null } })
const noAnswer = new ApiError('', { isTransportError: true })
const NEWER = '2027-01-01.1'

let userId = 0

const signIn = () => signInAs(++userId)

/** The gate's answer, or what it waits for. */
async function ask(kind?: 'action' | 'assist'): Promise<string> {
  const answer = ensureAIConsent(kind).then((allowed) => (allowed ? 'allowed' : 'refused'))
  await flushPromises()
  const result = await Promise.race([answer, `asks ${aiConsentPromptState.value?.mode}`])
  closeAIConsentPrompt(true)
  return result
}

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(openKitDialog).mockResolvedValue(true)
  signIn()
})

it.each([
  ['accepted', AI_CONSENT_VERSION, 'allowed', 'allowed'],
  ['accepted', NEWER, 'allowed', 'allowed'],
  ['declined', AI_CONSENT_VERSION, 'asks off', 'refused'],
  ['revoked', NEWER, 'refused', 'refused'],
  ['none', AI_CONSENT_VERSION, 'asks first', 'asks first'],
  ['outdated', AI_CONSENT_VERSION, 'asks first', 'asks first'],
  ['none', NEWER, 'refused', 'refused'],
])('%s towards notice %s: an action is %s, an assist %s', async (state, version, action, assist) => {
  vi.mocked(getAIConsent).mockResolvedValue(status(state, version))
  expect([await ask('action'), await ask('assist')]).toEqual([action, assist])
  const tellsToUpdate = action === 'refused'
  expect(vi.mocked(openKitDialog).mock.calls.length > 0).toBe(tellsToUpdate)
})

it.each([
  ['accepted', true, undefined],
  ['accepted', false, { code: 403, data: { reason: 'ai_consent_required', local: true } }],
  ['revoked', true, { code: 403, data: { reason: 'ai_consent_required', local: true } }],
])('a request of a merchant who has %s, still signed in: %s', async (state, isSameUser, refusal) => {
  vi.mocked(getAIConsent).mockResolvedValue(status(state))
  const outcome = await requireAIConsent('assist', () => isSameUser).catch((error: unknown) => error)
  if (refusal) expect(outcome).toMatchObject(refusal)
  else expect(outcome).toBeUndefined()
})

it('lets requests go while the service cannot say, and leaves it alone for ten seconds', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.mocked(getAIConsent).mockRejectedValue(noAnswer)
  expect([await ask(), await ask()]).toEqual(['allowed', 'allowed'])
  expect(getAIConsent).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(10_000)
  await ask()
  expect(getAIConsent).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

it('asks once for everybody who waits, and again after a choice that could not be saved', async () => {
  vi.mocked(getAIConsent).mockResolvedValue(status('none'))
  const answers = Promise.all([ensureAIConsent(), ensureAIConsent('assist')])
  await flushPromises()
  expect(getAIConsent).toHaveBeenCalledTimes(1)

  vi.mocked(recordAIConsent).mockRejectedValueOnce(new ApiError('', { code: 400 }))
  await acceptAIConsentPrompt()
  expect(aiConsentPromptState.value).toEqual({ mode: 'first', busy: false, error: true })

  vi.mocked(recordAIConsent).mockResolvedValueOnce(status('accepted'))
  await acceptAIConsentPrompt()
  expect(await answers).toEqual([true, true])
  expect(await ask()).toBe('allowed')
})

it('a refusal counts at once, even when an older answer of the service arrives after it', async () => {
  vi.mocked(getAIConsent).mockResolvedValueOnce(status('none'))
  const answer = ensureAIConsent()
  await flushPromises()
  let reply = (_: ReturnType<typeof status>) => {}
  vi.mocked(getAIConsent).mockReturnValueOnce(new Promise((resolve) => (reply = resolve)))
  vi.mocked(recordAIConsent).mockRejectedValueOnce(noAnswer)
  const lookup = fetchAIConsentStatus(true)
  declineAIConsentPrompt()
  reply(status('none'))
  expect([await answer, (await lookup)?.state, isAIConsentOff()]).toEqual([false, 'declined', true])
})

it('keeps the choice in the app where the service keeps none', async () => {
  vi.mocked(getAIConsent).mockRejectedValue(notFound)
  expect(await ask()).toBe('asks first')
  const answer = ensureAIConsent()
  await flushPromises()
  await acceptAIConsentPrompt()
  expect([await answer, await ask('assist')]).toEqual([true, 'allowed'])
  expect(getAIConsentSnapshot()).toMatchObject({ unsupported: true, session: { choice: 'accepted' } })
  expect(recordAIConsent).not.toHaveBeenCalled()
})

it('counts a choice whose answer got lost', async () => {
  vi.mocked(recordAIConsent).mockRejectedValue(noAnswer)
  vi.mocked(getAIConsent).mockResolvedValue(status('revoked'))
  expect(await recordAIConsentChoice('revoked')).toBe('ok')
  expect(isAIConsentOff()).toBe(true)
})

it('does not take one merchant’s agreement for another’s', async () => {
  vi.mocked(getAIConsent).mockResolvedValue(status('none'))
  const answer = ensureAIConsent()
  await flushPromises()
  signIn()
  await acceptAIConsentPrompt()
  expect(await answer).toBe(false)
  expect(recordAIConsent).not.toHaveBeenCalled()
})

it('asks when the service refuses, and leaves the repeat to the merchant', async () => {
  const refusal = { version: AI_CONSENT_VERSION, state: 'revoked', reason: 'ai_consent_required' }
  const handled = handleAIConsentRequired({ code: 403, message: '', data: refusal })
  expect(aiConsentPromptState.value?.mode).toBe('off')
  vi.mocked(recordAIConsent).mockResolvedValueOnce(status('accepted'))
  await acceptAIConsentPrompt()
  await handled
  expect(showToast).toHaveBeenCalledWith('AI processing is on. Please try again.')
})

it('learns from the service that the app shows too old a notice', async () => {
  vi.mocked(getAIConsent).mockResolvedValue(status('none'))
  const answer = ensureAIConsent()
  await flushPromises()
  const data = { reason: 'ai_consent_outdated', version: NEWER }
  vi.mocked(recordAIConsent).mockRejectedValueOnce(new ApiError('', { code: 400, data }))
  await acceptAIConsentPrompt()
  expect([await answer, await ask()]).toEqual([false, 'refused'])
  expect(openKitDialog).toHaveBeenCalled()
})
