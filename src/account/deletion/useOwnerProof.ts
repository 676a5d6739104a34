import { computed, onScopeDispose, reactive, ref, type Ref } from 'vue'
import { CODE_RULE } from '@/account/shared/credentials'
import { formErrorFrom, refusalDetails, retryAfterOf, type FormError } from '@/account/shared/formError'
import { askProvider } from '@/account/social/askProvider'
import { fetchOAuthConfig } from '@/account/social/fetchOAuthConfig'
import { sameUser } from '@/core/async/sameUser'
import { errorReason, gotNoAnswer } from '@/core/http/errors'
import {
  acceptsTypedIdentities,
  type OAuthConfig,
  type OAuthProvider,
  type SocialCredential,
} from '@/core/platform/oauthConfig'
import { isSocialLoginCancelled } from '@/core/platform/socialLoginCancelled'
import { sendAccountDeletionCode, verifyAccountDeletion } from './api'
import { deletionProgressOf, hasBegun, type DeletionProgress } from './deletionProgress'
import type { DeletionStatus } from './deletionStatus'
import type { Actions } from './useActions'

const REFUSED_PROOFS: Readonly<Record<string, string>> = {
  locked: 'set.deletion.errLocked',
  expired: 'set.deletion.errExpired',
  password_incorrect: 'set.deletion.errPasswordWrong',
  oauth_account_mismatch: 'set.deletion.errOAuthMismatch',
  oauth_token_invalid: 'set.deletion.errOAuthFailed',
  provider_disabled: 'set.deletion.errOAuthFailed',
  oauth_disabled: 'set.deletion.errOAuthFailed',
}

interface Account {
  userId: number | undefined
  status: Readonly<Ref<DeletionStatus | null>>
  /** The service says that the status is no longer what it was. */
  reload: () => void
}

/** A code, the password or a social account: whoever has it may delete the account. */
export function useOwnerProof({ userId, status, reload }: Account, { running, error, run }: Actions) {
  const kept = deletionProgressOf(userId)
  const progress = ref(kept.read())
  const form = reactive({ code: '', password: '' })
  const devCode = ref('')
  const oauth = ref<OAuthConfig | null>(null)
  const provider = ref<OAuthProvider | ''>('')
  /** Lives as long as the page: a reload asks for the proof again. */
  let grant = { token: '', until: 0 }

  const now = ref(Date.now())
  const clock = setInterval(() => (now.value = Date.now()), 1000)
  onScopeDispose(() => clearInterval(clock))

  function startStep(): void {
    progress.value = kept.read()
    Object.assign(form, { code: '', password: '' })
  }

  function keep(next: DeletionProgress): boolean {
    if (kept.write(next)) {
      progress.value = kept.read()
      return true
    }
    kept.remove()
    error.value = { key: 'set.deletion.progressSaveFailed' }
    return false
  }

  function forget(): void {
    kept.remove()
    progress.value = null
    grant = { token: '', until: 0 }
  }

  const secondsToResend = computed(() =>
    Math.max(0, Math.ceil(((progress.value?.resendAt ?? 0) - now.value) / 1000)),
  )

  function momentIn(seconds: number): number {
    now.value = Date.now()
    return now.value + seconds * 1000
  }

  /** True when a code is on its way. */
  async function sendCode(): Promise<boolean> {
    const answer = await run('send', sendAccountDeletionCode, showUnsent)
    if (!answer) return false
    const { resendAfterSeconds, expiresInSeconds, maskedEmail, devCode: shownCode } = answer.data
    form.code = ''
    devCode.value = import.meta.env.MODE === 'production' ? '' : shownCode
    return keep({
      method: 'email',
      sentAt: Date.now(),
      resendAt: momentIn(resendAfterSeconds),
      minutes: Math.round(expiresInSeconds / 60),
      maskedEmail,
    })
  }

  function showUnsent(refusal: unknown): void {
    const wait = refusalDetails(refusal).retryAfterSeconds ? retryAfterOf(refusal) : 0
    if (wait > 0) {
      if (progress.value?.sentAt) keep({ ...progress.value, resendAt: momentIn(wait) })
      error.value = { key: 'set.deletion.cooldown', params: { n: wait } }
    } else if (['method_password', 'deletion_pending'].includes(errorReason(refusal))) reload()
    else error.value = { key: gotNoAnswer(refusal) ? 'common.unconfirmed' : 'set.deletion.sendFailed' }
  }

  /** Gets ready what the merchant will be asked for. True when the question can be put. */
  async function prepare(): Promise<boolean> {
    if (running.value || !status.value) return false
    error.value = null
    const { method } = status.value
    if (method !== 'email') return keep({ method })
    const hasFreshCode = hasBegun(progress.value, method) && secondsToResend.value > 0
    return hasFreshCode || sendCode()
  }

  /** True when the code or the password was right. */
  async function verify(): Promise<boolean> {
    if (running.value || !status.value || status.value.method === 'oauth') return false
    const isCode = status.value.method === 'email'
    if (isCode ? CODE_RULE.test(form.code) : form.password) {
      return prove(async () => (isCode ? { code: form.code } : { password: form.password }))
    }
    error.value = missingProof()
    return false
  }

  const missingProof = () => ({
    key: status.value?.method === 'email' ? 'set.deletion.errCode' : 'set.deletion.errPassword',
  })

  async function verifyWith(chosen: OAuthProvider, typed?: SocialCredential): Promise<boolean> {
    if (running.value || !status.value) return false
    provider.value = chosen
    const isProven = await prove(async () => typed ?? askProvider(chosen, await loadProviders()))
    provider.value = ''
    return isProven
  }

  async function loadProviders(): Promise<OAuthConfig> {
    oauth.value ??= await fetchOAuthConfig()
    return oauth.value ?? { enabled: false, providers: {} }
  }

  async function prove(
    getProof: () => Promise<{ code: string } | { password: string } | SocialCredential>,
  ): Promise<boolean> {
    const isSameUser = sameUser()
    const verifyProof = async () => {
      const proof = await getProof()
      // A provider may take its time; whoever signed in meanwhile is deleting nothing.
      if (!isSameUser()) throw new Error('another merchant')
      const { data } = await verifyAccountDeletion(proof)
      return { token: data.verificationToken, until: momentIn(data.expiresInSeconds) }
    }
    const given = await run('verify', verifyProof, showUnproven)
    if (!given) return false
    grant = given
    form.password = ''
    return true
  }

  function showUnproven(refusal: unknown): void {
    if (isSocialLoginCancelled(refusal)) return
    if (errorReason(refusal) === 'deletion_pending') reload()
    else error.value = unprovenError(refusal)
  }

  function unprovenError(refusal: unknown): FormError {
    if (gotNoAnswer(refusal)) return { key: 'common.unconfirmed' }
    const { reason, attemptsRemaining } = refusalDetails(refusal)
    if (reason === 'invalid') return { key: 'set.deletion.errInvalid', params: { n: attemptsRemaining ?? 0 } }
    if (reason === 'input_required') return missingProof()
    const key = REFUSED_PROOFS[String(reason)] ?? 'set.deletion.errVerify'
    const hasWords = key === 'set.deletion.errVerify' && status.value?.method === 'oauth'
    return hasWords ? formErrorFrom(refusal, key, key) : { key }
  }

  return reactive({
    progress,
    form,
    devCode,
    provider,
    now,
    secondsToResend,
    takesTypedIdentities: computed(() => oauth.value !== null && acceptsTypedIdentities(oauth.value)),
    hasBegun: () => status.value !== null && hasBegun(progress.value, status.value.method),
    /** What the service takes for the proof, or the empty text when it is too old. */
    grant: () => (Date.now() < grant.until ? grant.token : ''),
    startStep,
    forget,
    loadProviders,
    prepare,
    sendCode,
    verify,
    verifyWith,
  })
}

export type OwnerProof = ReturnType<typeof useOwnerProof>
