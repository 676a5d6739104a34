/*
 * Signs a merchant in through a provider and keeps the list of providers on offer. The list comes
 * from the cache first and is replaced once refreshConfig has an answer. A sign-in obtains a
 * credential, exchanges it for a login result and hands that to the caller's finish step. Failures
 * land on the shared account form, as a conflict or as an error.
 */
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { formErrorFrom, refusalDetails } from '@/account/shared/formError'
import type { AccountForm } from '@/account/shared/useAccountForm'
import { askProvider } from '@/account/social/askProvider'
import { fetchOAuthConfig } from '@/account/social/fetchOAuthConfig'
import {
  acceptsTypedIdentities,
  clearOAuthConfigCache,
  enabledOAuthProviders,
  readOAuthConfigCache,
  saveOAuthConfigCache,
  type OAuthProvider,
  type SocialCredential,
} from '@/core/platform/oauthConfig'
import { isSocialLoginCancelled } from '@/core/platform/socialLoginCancelled'
import { asText } from '@/core/records'
import type { LoginResult } from '@/core/stores/user'
import { oauthLogin } from './api'

interface Steps {
  onStart: () => void
  finish: (result: LoginResult) => Promise<void>
}

export function useSocialSignIn(account: AccountForm, { onStart, finish }: Steps) {
  const config = ref(readOAuthConfigCache())
  const providers = computed(() => enabledOAuthProviders(config.value))
  const loadingProvider = ref<OAuthProvider | ''>('')
  // Requests are not cancelled when the page goes; this flag makes their late answers count for
  // nothing.
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** Asks the service which providers it takes. False when the page was left meanwhile. */
  async function refreshConfig(): Promise<boolean> {
    const answer = await fetchOAuthConfig()
    if (isGone) return false
    config.value = answer
    // No answer also empties the cache, so that the next visit does not start from an outdated
    // list.
    if (config.value) saveOAuthConfigCache(config.value)
    else clearOAuthConfigCache()
    return true
  }

  async function signInWithProvider(provider: OAuthProvider, credential?: SocialCredential): Promise<void> {
    // One attempt at a time, and none while the form itself is being sent. Without a config there
    // is nothing to ask a provider with.
    if (loadingProvider.value || account.busy || !config.value) return
    account.clearErrors()
    onStart()
    loadingProvider.value = provider
    try {
      // A credential handed in, such as a typed identity, skips the provider's own dialog.
      const { data } = await oauthLogin(credential ?? (await askProvider(provider, config.value)))
      if (!isGone) await finish(data)
    } catch (error) {
      if (!isGone && !isSocialLoginCancelled(error)) showFailure(error, provider)
    }
    // Reached after success, failure and cancelling alike; on success not before finish has
    // settled.
    loadingProvider.value = ''
  }

  function showFailure(error: unknown, provider: OAuthProvider): void {
    const details = refusalDetails(error)
    // The email already has an account. The provider named in the refusal goes first: after trying
    // Google, a refusal naming "apple" points to Apple, while an unknown name falls back to
    // Google.
    if (details.reason === 'email_exists') {
      account.conflict = {
        provider: readProvider(details.provider) ?? provider,
        maskedEmail: asText(details.maskedEmail),
      }
    } else {
      account.formError = formErrorFrom(error, 'login.oauth.failed')
    }
  }

  return reactive({
    providers,
    loadingProvider,
    takesTypedIdentities: computed(() => config.value !== null && acceptsTypedIdentities(config.value)),
    refreshConfig,
    signInWithProvider,
  })
}

export type SocialSignIn = ReturnType<typeof useSocialSignIn>

function readProvider(value: unknown): OAuthProvider | null {
  return value === 'google' || value === 'apple' || value === 'facebook' ? value : null
}
