import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { askProvider } from '@/account/social/askProvider'
import { fetchOAuthConfig } from '@/account/social/fetchOAuthConfig'
import { changeErrorText, sendOrFind } from '@/core/async/applyChange'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { ApiError } from '@/core/http/errors'
import {
  acceptsTypedIdentities,
  isOAuthProviderConfigured,
  type OAuthConfig,
  type OAuthProvider,
  type SocialCredential,
} from '@/core/platform/oauthConfig'
import { isSocialLoginCancelled } from '@/core/platform/socialLoginCancelled'
import { useUserStore } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { bindOAuthIdentity, deleteOAuthIdentity, listOAuthIdentities, type OAuthIdentities } from './api'

const PROVIDERS = ['google', 'apple', 'facebook'] as const

interface Page {
  hasPassword: () => boolean
  onBusy: (busy: boolean) => void
  onUpdated: (answer: OAuthIdentities) => void
}

/** What the service keeps, when the provider is linked there, or is not, as the merchant wants it. */
async function findIdentities(provider: OAuthProvider, isLinked: boolean) {
  const answer = await listOAuthIdentities()
  const isThere = answer.data.identities.some((identity) => identity.provider === provider)
  return isThere === isLinked ? answer : null
}

/** The social accounts that sign the merchant in, and how they come and go. */
export function useLinkedAccounts({ hasPassword, onBusy, onUpdated }: Page) {
  const { t } = useI18n()
  const user = useUserStore()
  const begin = latestWins()

  const config = shallowRef<OAuthConfig | null>(null)
  /** The service's last answer about whoever is signed in. Nobody is told "Not linked" without one. */
  const known = shallowRef<OAuthIdentities | null>(null)
  const isLoading = ref(false)
  const busyProvider = ref<OAuthProvider | ''>('')
  const isConfirming = ref(false)
  const error = ref('')
  /** The provider for which a developer types an identity. */
  const typesFor = ref<OAuthProvider>()

  const nameOf = (provider: OAuthProvider) => t(`login.oauth.providers.${provider}`)
  const identityOf = (provider: OAuthProvider) =>
    known.value?.identities.find((identity) => identity.provider === provider)

  const rows = computed(() =>
    PROVIDERS.filter((provider) => {
      if (!known.value) return false
      if (identityOf(provider)) return true
      return config.value
        ? isOAuthProviderConfigured(provider, config.value)
        : known.value.providers[provider] === true
    }).map((provider) => {
      const identity = identityOf(provider)
      const state = t(identity ? 'set.oauth.linked' : 'set.oauth.unlinked')
      return {
        provider,
        name: nameOf(provider),
        isLinked: identity !== undefined,
        isBusy: busyProvider.value === provider,
        value: identity?.email || identity?.displayName || state,
      }
    }),
  )

  const isBusy = computed(() => busyProvider.value !== '' || isConfirming.value)
  // At once: the page asks in the same moment whether it may be left.
  watch(isBusy, onBusy, { flush: 'sync' })
  onScopeDispose(() => isBusy.value && onBusy(false))

  watch(hasPassword, (has) => {
    if (has && known.value) known.value = { ...known.value, hasPassword: true }
  })

  function apply(answer: OAuthIdentities): void {
    known.value = answer
    const info = user.userInfo
    if (info && answer.hasPassword !== undefined && info.hasPassword !== answer.hasPassword) {
      user.setUserInfo({ ...info, hasPassword: answer.hasPassword })
    }
    onUpdated(answer)
  }

  async function load(): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    known.value = null
    error.value = ''
    const [newConfig, answer] = await Promise.all([
      fetchOAuthConfig(),
      listOAuthIdentities().catch(() => null),
    ])
    if (!isCurrent()) return
    isLoading.value = false
    config.value = newConfig ?? config.value
    if (answer) apply(answer.data)
  }
  watch(
    () => user.userInfo?.id,
    (id) => id && load(),
    { immediate: true },
  )
  watch(comebacks, () => !known.value && !isLoading.value && load())

  function press(provider: OAuthProvider): void {
    if (isBusy.value) return
    error.value = ''
    if (identityOf(provider)) void unlink(provider)
    else void link(provider)
  }

  async function link(provider: OAuthProvider, credential?: SocialCredential): Promise<void> {
    const isSameUser = sameUser()
    busyProvider.value = provider
    try {
      config.value ??= await fetchOAuthConfig()
      if (!config.value) throw new Error('no configuration')
      if (!credential && acceptsTypedIdentities(config.value)) {
        typesFor.value = provider
        return
      }
      const proof = credential ?? (await askProvider(provider, config.value))
      // Whoever signed in meanwhile did not ask for this.
      if (!isSameUser()) return
      const { data } = await sendOrFind(
        () => bindOAuthIdentity(proof),
        () => findIdentities(provider, true),
      )
      if (!isSameUser()) return
      if (data) apply(data)
      else void load()
      showToast(t('set.oauth.bindDone', { provider: nameOf(provider) }))
    } catch (failure) {
      if (!isSameUser() || isSocialLoginCancelled(failure)) return
      // Whatever else failed did so before anything was sent.
      error.value =
        failure instanceof ApiError
          ? changeErrorText(failure, t('set.oauth.bindFailed'))
          : t('set.oauth.bindFailed')
    } finally {
      busyProvider.value = ''
    }
  }

  function isLastWayIn(): boolean {
    const opensWithPassword = known.value?.hasPassword ?? hasPassword()
    return !opensWithPassword && (known.value?.identities.length ?? 0) <= 1
  }

  async function unlink(provider: OAuthProvider): Promise<void> {
    if (isLastWayIn()) {
      error.value = t('set.oauth.lastMethodMsg')
      showToast(error.value)
      return
    }
    const name = { provider: nameOf(provider) }
    isConfirming.value = true
    const isUnlinked = await useConfirmSheet({
      title: t('set.oauth.unbindTitle', name),
      message: t('set.oauth.unbindMsg', name),
      confirmText: t('set.oauth.unbindConfirm'),
      cancelText: t('common.cancel'),
      danger: true,
      run: () => sendUnlink(provider),
    })
    isConfirming.value = false
    if (isUnlinked) showToast(t('set.oauth.unbindDone', name))
  }

  /** Gives the words for a failure, which the question shows. */
  async function sendUnlink(provider: OAuthProvider): Promise<string | void> {
    const isSameUser = sameUser()
    busyProvider.value = provider
    try {
      const { data } = await sendOrFind(
        () => deleteOAuthIdentity(provider),
        () => findIdentities(provider, false),
      )
      if (!isSameUser()) return
      if (data) apply(data)
      else void load()
    } catch (failure) {
      return changeErrorText(failure, t('set.oauth.unbindFailed'))
    } finally {
      busyProvider.value = ''
    }
  }

  return reactive({ rows, isLoading, isBusy, error, typesFor, press, link })
}
