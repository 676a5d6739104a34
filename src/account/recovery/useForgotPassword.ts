import { computed, onScopeDispose, reactive, ref } from 'vue'
import { checkNewPassword, CODE_RULE, EMAIL_RULE, maskEmail } from '@/account/shared/credentials'
import {
  codeErrorFrom,
  formErrorFrom,
  refusalDetails,
  retryAfterOf,
  tooFrequentError,
  type FormError,
} from '@/account/shared/formError'
import { useCodeCountdown } from '@/account/shared/useCodeCountdown'
import { getEmailStatus } from '@/core/api/auth'
import { errorCode, isRefused } from '@/core/http/errors'
import { requestPasswordReset, resetPassword, verifyPasswordResetCode } from './api'

export type RecoveryStage =
  'choose' | 'identify' | 'waiting' | 'password' | 'done' | 'expired' | 'locked' | 'help'

/** A message key for every field that needs another look. */
type FieldErrors = Partial<Record<'email' | 'code' | 'password' | 'confirm', string>>

/** A new password for somebody who proves to own the account's e-mail address. It never signs anybody in. */
export function useForgotPassword() {
  const status = ref<'loading' | 'enabled' | 'disabled'>('loading')
  const stage = ref<RecoveryStage>('choose')
  const form = reactive({ email: '', code: '', password: '', confirm: '' })
  const errors = ref<FieldErrors>({})
  const formError = ref<FormError | null>(null)
  const sending = ref(false)
  const verifying = ref(false)
  const resetting = ref(false)
  const sentTo = ref('')

  /** The address of a request whose answer got lost. */
  let lostRequest = ''
  let resetToken = ''
  /** The token of a reset whose answer got lost. */
  let lostReset = ''
  let stageBeforeHelp: RecoveryStage = 'choose'
  let statusTurn = 0
  // Grows with every step and every wipe: answers to what was asked before come too late.
  let generation = 0
  let isAlive = true

  const { countdown, resendIn, expireIn, stopExpiry } = useCodeCountdown(() => {
    if (stage.value === 'waiting' || stage.value === 'password') endProof('expired')
  })
  onScopeDispose(() => {
    isAlive = false
    generation++
  })

  function clearErrors(): void {
    errors.value = {}
    formError.value = null
  }

  function clearSecrets(): void {
    Object.assign(form, { code: '', password: '', confirm: '' })
    resetToken = ''
  }

  function goTo(next: RecoveryStage): void {
    generation++
    clearErrors()
    stage.value = next
  }

  /** What proved the ownership so far no longer counts. */
  function endProof(next: RecoveryStage): void {
    clearSecrets()
    stopExpiry()
    goTo(next)
  }

  async function loadStatus(): Promise<void> {
    const turn = ++statusTurn
    status.value = 'loading'
    const isEnabled = await getEmailStatus().then(
      ({ data }) => data.enabled,
      () => false,
    )
    if (isAlive && turn === statusTurn) status.value = isEnabled ? 'enabled' : 'disabled'
  }

  function start(step?: unknown): void {
    sentTo.value = ''
    endProof(step === 'identify' ? 'identify' : 'choose')
    void loadStatus()
  }

  function openHelp(): void {
    stageBeforeHelp = stage.value
    goTo('help')
  }

  async function sendCode(): Promise<void> {
    if (sending.value || countdown.value > 0) return
    clearErrors()
    const email = stage.value === 'identify' ? form.email.trim() : sentTo.value
    if (!EMAIL_RULE.test(email)) {
      errors.value = { email: 'login.errForgotEmail' }
      return
    }
    const asked = generation
    sending.value = true
    try {
      const { data } = await requestPasswordReset(email)
      if (asked !== generation) return
      sentTo.value = email
      clearSecrets()
      resendIn(data.resendAfterSeconds)
      expireIn(data.expiresInSeconds)
      goTo('waiting')
    } catch (error) {
      if (asked === generation) await showUnsent(error, email)
    } finally {
      sending.value = false
    }
  }

  async function showUnsent(error: unknown, email: string): Promise<void> {
    if (!isRefused(error)) lostRequest = email
    const wait = retryAfterOf(error)
    if (wait > 0) {
      resendIn(wait)
      // Too early, as the first try went through: its code is in the mail.
      if (lostRequest === email) {
        sentTo.value = email
        return goTo('waiting')
      }
      formError.value = tooFrequentError('login.tooFrequent', wait)
      return
    }
    if (errorCode(error) === 400) {
      // Perhaps the service has stopped sending e-mail; then the page says what to do instead.
      const asked = generation
      await loadStatus()
      if (asked !== generation || status.value === 'disabled') return
    }
    formError.value = formErrorFrom(error, 'login.sendFailed')
  }

  async function verifyCode(): Promise<void> {
    if (verifying.value) return
    clearErrors()
    const code = form.code.trim()
    if (!CODE_RULE.test(code)) {
      errors.value = { code: 'login.errCode' }
      return
    }
    const asked = generation
    verifying.value = true
    try {
      const { data } = await verifyPasswordResetCode(sentTo.value, code)
      if (asked !== generation) return
      endProof('password')
      resetToken = data.resetToken
      expireIn(data.expiresInSeconds)
    } catch (error) {
      if (asked === generation) showRefusedCode(error)
    } finally {
      verifying.value = false
    }
  }

  function showRefusedCode(error: unknown): void {
    // A code whose answer got lost may be sent again as it stands.
    if (isRefused(error)) form.code = ''
    const { reason } = refusalDetails(error)
    if (reason === 'locked' || reason === 'expired') endProof(reason)
    else formError.value = codeErrorFrom(error)
  }

  /** Its answer counts even when the time ran out meanwhile: the password is changed or it is not. */
  async function submit(): Promise<void> {
    if (resetting.value) return
    clearErrors()
    errors.value = checkNewPassword(form, 'login.errNewPasswordRule')
    if (Object.keys(errors.value).length > 0) return
    resetting.value = true
    try {
      await resetPassword({ resetToken, newPassword: form.password })
      if (isAlive) endProof('done')
    } catch (error) {
      if (isAlive) showUnchanged(error)
    } finally {
      resetting.value = false
    }
  }

  function showUnchanged(error: unknown): void {
    Object.assign(form, { password: '', confirm: '' })
    const mayBeSet = lostReset === resetToken
    if (!isRefused(error)) lostReset = resetToken
    if (refusalDetails(error).reason === 'expired') {
      endProof('expired')
      if (mayBeSet) formError.value = { key: 'login.resetMayBeDone' }
      return
    }
    const fallback = isRefused(error) ? 'login.resetFailed' : 'login.resetMayBeDone'
    formError.value = formErrorFrom(error, fallback, 'login.networkFailedReset')
  }

  /** One step back; "login" when that leads out of the recovery. */
  function back(): 'login' | undefined {
    if (resetting.value) return undefined
    // Without e-mail, or while that is being asked, no stage is shown: there is none to go back to.
    if (status.value !== 'enabled' && !sending.value) {
      clearSecrets()
      return 'login'
    }
    switch (stage.value) {
      case 'help':
        goTo(stageBeforeHelp)
        return undefined
      case 'choose':
      case 'done':
        clearSecrets()
        return 'login'
      case 'identify':
        goTo('choose')
        return undefined
      default:
        endProof('identify')
        return undefined
    }
  }

  function wipe(): void {
    generation++
    clearSecrets()
    clearErrors()
  }

  return reactive({
    status,
    stage,
    form,
    errors,
    formError,
    sending,
    verifying,
    resetting,
    countdown,
    sentTo,
    masked: computed(() => maskEmail(sentTo.value)),
    loadStatus,
    start,
    chooseEmail: () => goTo('identify'),
    openHelp,
    restart: () => endProof('choose'),
    sendCode,
    verifyCode,
    submit,
    back,
    wipe,
  })
}

export type RecoveryFlow = ReturnType<typeof useForgotPassword>
