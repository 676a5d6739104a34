import { ref, watch } from 'vue'
import { showToast } from 'vant'
import { CODE_RULE } from '@/account/shared/credentials'
import { retryAfterOf, type FormError } from '@/account/shared/formError'
import { useCodeCountdown } from '@/account/shared/useCodeCountdown'
import { getProfile } from '@/core/api/auth'
import { changeErrorText, sendOrFind } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { isRefused } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { sendEmailCode, verifyEmailCode } from './api'

const RESEND_WAIT = 60

/** A code that proves whose an address is. It counts for that address and user, and is forgotten with either. */
export function useEmailCode(email: () => string, onVerified: () => void) {
  const user = useUserStore()
  const begin = latestWins()
  const code = ref('')
  const error = ref<FormError | null>(null)
  const isSent = ref<boolean | 'perhaps'>(false)
  const running = ref<'send' | 'verify' | null>(null)
  const { countdown, resendIn } = useCodeCountdown(() => {})

  function clear(): void {
    code.value = ''
    error.value = null
  }

  watch(
    [email, () => user.userInfo?.id],
    () => {
      begin()
      clear()
      running.value = null
      isSent.value = false
      resendIn(0)
    },
    { flush: 'sync' },
  )

  function expectCode(wait: number): void {
    isSent.value = true
    resendIn(wait)
  }

  async function run(
    step: 'send' | 'verify',
    call: () => Promise<unknown>,
    done: () => void,
    failedKey: string,
  ): Promise<void> {
    const isCurrent = begin()
    error.value = null
    running.value = step
    try {
      await call()
      if (isCurrent()) done()
    } catch (failure) {
      if (!isCurrent()) return
      error.value = { text: changeErrorText(failure, t(failedKey)) }
      const wait = step === 'send' ? retryAfterOf(failure) : 0
      // The phone may have closed the app while the merchant was reading the mail: that code still counts.
      if (wait) expectCode(wait)
      else if (step === 'send' && !isRefused(failure)) isSent.value ||= 'perhaps'
    } finally {
      if (isCurrent()) running.value = null
    }
  }

  async function send(): Promise<void> {
    if (running.value || countdown.value > 0) return
    await run('send', sendEmailCode, () => expectCode(RESEND_WAIT), 'set.verifySendFailed')
  }

  async function findVerified(): Promise<true | null> {
    const { data } = await getProfile()
    return (data.emailVerified && data.email === email()) || null
  }

  function takeVerified(): void {
    if (user.userInfo) user.setUserInfo({ ...user.userInfo, emailVerified: true })
    showToast(t('set.verifyDone'))
    onVerified()
  }

  async function verify(): Promise<void> {
    if (running.value) return
    const typed = code.value.trim()
    if (CODE_RULE.test(typed)) {
      const prove = () => sendOrFind<unknown>(() => verifyEmailCode(typed), findVerified)
      await run('verify', prove, takeVerified, 'set.verifyFailed')
    } else {
      error.value = { key: 'set.verifyCodeError' }
    }
  }

  return { code, error, isSent, running, countdown, clear, send, verify }
}
