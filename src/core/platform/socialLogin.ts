/*
 * Runs a provider's sign-in through the social login plugin and turns its result into one
 * credential shape. A call checks the configuration, makes a nonce, loads the plugin, initializes
 * it if its options have changed, and then asks inside askInPopup. The provider's entry in
 * signInWith picks the proof out of the answer. The module remembers between calls which options
 * the plugin was last given.
 */
import type { InitializeOptions, SocialLoginPlugin } from '@capgo/capacitor-social-login'
import { within } from '@/core/async/within'
import { currentLocale } from '@/core/messages/catalog'
import {
  isOAuthProviderConfigured,
  type OAuthConfig,
  type OAuthProvider,
  type SocialCredential,
} from './oauthConfig'
import { askInPopup } from './oauthPopup'
import { getPlatform, type Platform } from './platform'
import { isSocialLoginCancelled, SocialLoginCancelledError } from './socialLoginCancelled'

/** Signs in with a provider and brings back what the service checks. */
export async function socialLogin(
  provider: OAuthProvider,
  config: OAuthConfig,
  platform: Platform = getPlatform(),
): Promise<SocialCredential> {
  // Stands outside the try, so this error reaches the caller unchanged and nothing has been loaded
  // yet.
  if (!isOAuthProviderConfigured(provider, config, platform)) {
    throw new Error(`Provider ${provider} is not configured for platform ${platform}`)
  }
  // The same nonce goes to the provider and, beside an ID token, to the service, so that the two
  // can be compared.
  const nonce = oauthNonce()
  try {
    const { SocialLogin } = await import('./socialPlugin')
    await initialize(SocialLogin, provider, pluginOptions(provider, config, platform), platform)
    // Only the login itself is wrapped: askInPopup clears the popup marks and stored tokens
    // afterwards, whether it succeeds or fails.
    const proof = await askInPopup(() => signInWith[provider](SocialLogin, nonce))
    return { ...proof, provider, platform }
  } catch (error) {
    // Callers can tell a cancelled sign-in by one error class; other failures pass through as they
    // came.
    throw isSocialLoginCancelled(error) ? new SocialLoginCancelledError() : error
  }
}

function oauthNonce(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  // The padding keeps two digits for each byte: 10 becomes "0a", not "a".
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/** In a browser it first fetches the provider's own code, which some networks never let through. */
const READY_WITHIN = 60_000

/**
 * The options last accepted, as JSON text, under keys such as "web:google".
 */
const initialized = new Map<string, string>()

async function initialize(
  plugin: SocialLoginPlugin,
  provider: OAuthProvider,
  options: InitializeOptions,
  platform: Platform,
): Promise<void> {
  const key = `${platform}:${provider}`
  const text = JSON.stringify(options)
  if (initialized.get(key) === text) return
  await within(READY_WITHIN, plugin.initialize(options))
  // Noted only after success, so that a failed initialization is tried again at the next sign-in.
  initialized.set(key, text)
}

const FACEBOOK_LOCALES = { 'zh-HK': 'zh_HK', 'zh-CN': 'zh_CN', ar: 'ar_AR', 'en-US': 'en_US' } as const

/**
 * Builds options for the one chosen provider. Most ids use || so that an empty text counts as not
 * given.
 */
function pluginOptions(provider: OAuthProvider, config: OAuthConfig, platform: Platform): InitializeOptions {
  const given = config.providers[provider] ?? {}
  const isWeb = platform === 'web'
  switch (provider) {
    case 'google':
      return {
        google: {
          webClientId: given.webClientId || undefined,
          iOSClientId: given.iosClientId || undefined,
          mode: 'online',
          redirectUrl: isWeb ? `${location.origin}/login` : undefined,
        },
      }
    // Outside iOS a configured redirect address wins. Without one, a browser falls back to the
    // current page, while Android gets undefined.
    case 'apple':
      if (platform === 'ios') {
        const clientId = given.iosBundleId || undefined
        return { apple: { clientId, redirectUrl: '', useProperTokenExchange: true } }
      }
      return {
        apple: {
          clientId: given.serviceId || undefined,
          redirectUrl: given.redirectUrl || (isWeb ? location.origin + location.pathname : undefined),
          useProperTokenExchange: true,
          useBroadcastChannel: isWeb ? undefined : false,
        },
      }
    // The browser gets a language for the dialog, the native apps a client token instead.
    case 'facebook':
      return {
        facebook: {
          appId: given.appId ?? '',
          ...(isWeb
            ? { locale: FACEBOOK_LOCALES[currentLocale()] }
            : { clientToken: given.clientToken || undefined }),
        },
      }
  }
}

type Proof = Omit<SocialCredential, 'provider' | 'platform'>

/**
 * Each entry rejects when the token it needs is missing, so a proof that comes back has something
 * to check.
 */
const signInWith: Record<OAuthProvider, (plugin: SocialLoginPlugin, nonce: string) => Promise<Proof>> = {
  async google(plugin, nonce) {
    const options = { scopes: ['email', 'profile', 'openid'], nonce }
    const { result } = await plugin.login({ provider: 'google', options })
    // The check of responseType also narrows the type: only an online answer has the fields read
    // below.
    if (result.responseType !== 'online' || !result.idToken) throw new Error('Missing Google ID token')
    return { idToken: result.idToken, nonce, displayName: nameOf(result.profile.name) }
  },

  async apple(plugin, nonce) {
    const options = { scopes: ['name', 'email'], nonce }
    const { result } = await plugin.login({ provider: 'apple', options })
    if (!result.idToken) throw new Error('Missing Apple ID token')
    const accessToken = result.accessToken?.token
    return {
      idToken: result.idToken,
      // Some versions hand the code over in the place of the access token.
      authorizationCode:
        result.authorizationCode || (accessToken?.startsWith('sealed:') ? accessToken : undefined),
      nonce,
      displayName: nameOf(result.profile.givenName, result.profile.familyName),
    }
  },

  async facebook(plugin, nonce) {
    const options = { permissions: ['email', 'public_profile'], nonce }
    const { result } = await plugin.login({ provider: 'facebook', options })
    const displayName = nameOf(result.profile.name)
    const accessToken = result.accessToken?.token
    // An ID token is used for a limited login or when there is no access token. With both tokens
    // and an ordinary login, the access token goes alone, without the nonce.
    if (result.idToken && (result.isLimitedLogin || !accessToken)) {
      return { idToken: result.idToken, nonce, displayName }
    }
    if (!accessToken) throw new Error('Missing Facebook access token')
    return { accessToken, displayName }
  },
}

/**
 * Joins the parts that are there: "Mei" and "Wong" give "Mei Wong", while two nulls give undefined
 * rather than an empty name.
 */
function nameOf(...parts: (string | null | undefined)[]): string | undefined {
  return parts.filter(Boolean).join(' ').trim() || undefined
}
