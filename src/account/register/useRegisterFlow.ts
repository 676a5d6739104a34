import { computed, onScopeDispose, reactive, ref } from 'vue'
import { CODE_RULE, maskEmail } from '@/account/shared/credentials'
import {
  codeErrorFrom,
  formErrorFrom,
  refusalDetails,
  retryAfterOf,
  tooFrequentError,
  type FormError,
} from '@/account/shared/formError'
import { useCodeCountdown } from '@/account/shared/useCodeCountdown'
import { errorCode, isRefused, serviceErrorText } from '@/core/http/errors'
import type { LoginResult } from '@/core/stores/user'
import {
  cancelRegisterChallenge,
  resendRegisterCode,
  sendRegisterCode,
  verifyRegisterCode,
  type RegisterChallenge,
  type RegisterRequest,
} from './api'

type Stage = 'form' | 'waiting' | 'expired' | 'locked'

/** The code that turns a filled-in form into an account. `onRestart` hears that the form is shown again. */
export function useRegisterFlow(onRestart: (error?: FormError) => void) {
  const stage = ref<Stage>('form')
  const code = ref('')
  const codeError = ref('')
  const formError = ref<FormError | null>(null)
  const busy = ref(false)
  const sentTo = ref('')

  let challengeId = ''
  // The service counts a new request as the continuation of the one given up.
  let previousChallengeId = ''
  // The one whose code was sent without an answer: its account may stand.
  let lostChallengeId = ''
  // Answers to what was asked before the last restart come too late.
  let epoch = 0

  const { countdown, resendIn, expireIn, stopExpiry } = useCodeCountdown(() => {
    if (stage.value === 'waiting') leaveCode('expired')
  })
  onScopeDispose(() => epoch++)

  function clearErrors(): void {
    codeError.value = ''
    formError.value = null
  }

  function leaveCode(next: Stage): void {
    code.value = ''
    formError.value = null
    stopExpiry()
    stage.value = next
  }

  function awaitCode(challenge: RegisterChallenge): void {
    challengeId = challenge.challengeId
    resendIn(challenge.resendAfterSeconds)
    expireIn(challenge.expiresInSeconds)
    code.value = ''
    clearErrors()
    stage.value = 'waiting'
  }

  async function start(form: RegisterRequest): Promise<void> {
    const asked = epoch
    try {
      const { data } = await sendRegisterCode({
        ...form,
        previousChallengeId: previousChallengeId || undefined,
      })
      if (asked !== epoch) return
      previousChallengeId = ''
      sentTo.value = form.email
      awaitCode(data)
    } catch (error) {
      const wait = retryAfterOf(error)
      if (asked === epoch && wait > 0) resendIn(wait)
      throw error
    }
  }

  /** One call at a time; what comes back after a restart changes nothing. */
  async function ask<T>(call: () => Promise<T>, onFailure: (error: unknown) => void): Promise<T | undefined> {
    const asked = epoch
    busy.value = true
    try {
      const answer = await call()
      return asked === epoch ? answer : undefined
    } catch (error) {
      if (asked === epoch) onFailure(error)
      return undefined
    } finally {
      if (asked === epoch) busy.value = false
    }
  }

  async function verify(): Promise<LoginResult | undefined> {
    if (busy.value) return undefined
    clearErrors()
    const typed = code.value.trim()
    if (!CODE_RULE.test(typed)) {
      codeError.value = 'login.errCode'
      return undefined
    }
    const answer = await ask(() => verifyRegisterCode(challengeId, typed), showRefusedCode)
    if (answer) stopExpiry()
    return answer?.data
  }

  function showRefusedCode(error: unknown): void {
    // A code whose answer got lost may be sent again as it stands.
    if (isRefused(error)) code.value = ''
    else lostChallengeId = challengeId
    const { reason } = refusalDetails(error)
    if (reason === 'locked' || reason === 'expired') leaveCode(reason)
    else if (reason === 'gone' || errorCode(error) === 409) restart(error)
    else formError.value = codeErrorFrom(error)
  }

  async function resend(): Promise<void> {
    if (busy.value || countdown.value > 0) return
    clearErrors()
    const answer = await ask(() => resendRegisterCode(challengeId), showRefusedResend)
    if (answer) awaitCode(answer.data)
  }

  function showRefusedResend(error: unknown): void {
    const wait = retryAfterOf(error)
    const { reason } = refusalDetails(error)
    if (wait > 0) {
      resendIn(wait)
      formError.value = tooFrequentError('login.tooFrequent', wait)
    } else if (reason === 'gone' || reason === 'email_disabled') restart(error)
    else formError.value = formErrorFrom(error, 'login.sendFailed')
  }

  /** Back to the form. The wait for another code goes on. */
  function reset(): void {
    epoch++
    challengeId = ''
    busy.value = false
    codeError.value = ''
    leaveCode('form')
  }

  function restart(error: unknown): void {
    const mayBeDone = lostChallengeId === challengeId
    previousChallengeId = ''
    reset()
    onRestart(mayBeDone ? { key: 'login.registerMayBeDone' } : { text: serviceErrorText(error) })
  }

  function abandon(): void {
    if (challengeId) {
      previousChallengeId = challengeId
      // It runs out by itself when the service does not hear of it.
      cancelRegisterChallenge(challengeId).catch(() => {})
    }
    reset()
  }

  function changeEmail(): void {
    abandon()
    onRestart()
  }

  return reactive({
    stage,
    code,
    codeError,
    formError,
    busy,
    countdown,
    sentTo,
    masked: computed(() => maskEmail(sentTo.value)),
    start,
    verify,
    resend,
    changeEmail,
    abandon,
    reset,
    wipe: () => void (code.value = ''),
  })
}

export type RegisterFlow = ReturnType<typeof useRegisterFlow>
