import { isRecord } from '@/core/records'
import { storedRecord } from '@/core/storage/storedRecord'
import { getPlatform, type Platform } from './platform'

export type OAuthProvider = 'google' | 'apple' | 'facebook'

/** What a social sign-in hands over as proof. */
export interface SocialCredential {
  provider: OAuthProvider
  platform: Platform
  idToken?: string
  accessToken?: string
  authorizationCode?: string
  nonce?: string
  displayName?: string
}

interface ProviderConfig {
  enabled?: boolean
  webClientId?: string
  iosClientId?: string
  serviceId?: string
  redirectUrl?: string
  iosBundleId?: string
  appId?: string
  clientToken?: string
}

/** What the service says about signing in with Google, Apple and Facebook. */
export interface OAuthConfig {
  enabled: boolean
  /** The service takes identities that a developer types in. */
  devMock?: boolean
  providers: Partial<Record<OAuthProvider, ProviderConfig>>
}

/** A release signs nobody in as a typed identity, whatever the service or the phone's storage say. */
export function acceptsTypedIdentities(config: OAuthConfig): boolean {
  return import.meta.env.MODE !== 'production' && config.devMock === true
}

export function readOAuthConfig(value: unknown): OAuthConfig | null {
  if (!isRecord(value) || typeof value.enabled !== 'boolean' || !isRecord(value.providers)) return null
  return value as unknown as OAuthConfig
}

const cache = storedRecord<OAuthConfig>({ key: 'tarvo-oauth-config-v1', read: readOAuthConfig })

/** The last known answer, so that the sign-in page shows its buttons at once. */
export const readOAuthConfigCache = cache.read
export const saveOAuthConfigCache = cache.write
export const clearOAuthConfigCache = cache.remove

export function isOAuthProviderConfigured(
  provider: OAuthProvider,
  config: OAuthConfig,
  platform: Platform = getPlatform(),
): boolean {
  const given = config.providers[provider]
  if (config.enabled !== true || given?.enabled !== true) return false
  if (acceptsTypedIdentities(config)) return true
  switch (provider) {
    case 'google':
      return Boolean(platform === 'ios' ? given.iosClientId : given.webClientId)
    case 'apple':
      return platform === 'ios' || Boolean(given.serviceId && (platform === 'web' || given.redirectUrl))
    case 'facebook':
      return Boolean(given.appId && (platform === 'web' || given.clientToken))
  }
}

/** The providers to offer, in the order in which they stand on this platform. */
export function enabledOAuthProviders(
  config: OAuthConfig | null,
  platform: Platform = getPlatform(),
): OAuthProvider[] {
  if (!config) return []
  const order: OAuthProvider[] =
    platform === 'ios' ? ['apple', 'google', 'facebook'] : ['google', 'apple', 'facebook']
  return order.filter((provider) => isOAuthProviderConfigured(provider, config, platform))
}
