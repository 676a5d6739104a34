/*
 * Checks which sign-in providers are offered for a given configuration and platform, and that a
 * stored configuration is validated when it is read back.
 */
import { expect, it, vi } from 'vitest'
import {
  enabledOAuthProviders,
  isOAuthProviderConfigured,
  readOAuthConfigCache,
  saveOAuthConfigCache,
  type OAuthConfig,
} from './oauthConfig'

const on = { enabled: true }
const config = (providers: OAuthConfig['providers'], rest = {}): OAuthConfig => ({
  ...on,
  providers,
  ...rest,
})

// The first set of ids suffices and the second lacks something needed: Apple on Android wants a
// redirectUrl beside its serviceId, while on the web the serviceId is enough.
it.each([
  ['google', 'ios', { iosClientId: 'i' }, { webClientId: 'w' }],
  ['google', 'android', { webClientId: 'w' }, { iosClientId: 'i' }],
  ['apple', 'android', { serviceId: 's', redirectUrl: 'r' }, { serviceId: 's' }],
  ['apple', 'web', { serviceId: 's' }, {}],
  ['facebook', 'web', { appId: 'a' }, {}],
  ['facebook', 'ios', { appId: 'a', clientToken: 't' }, { appId: 'a' }],
] as const)('%s on %s needs all of %o', (provider, platform, enough, tooLittle) => {
  const offers = (ids: object) =>
    isOAuthProviderConfigured(provider, config({ [provider]: { ...on, ...ids } }), platform)
  expect([offers(enough), offers(tooLittle)]).toEqual([true, false])
})

it('offers typed identities in development and never in a release', () => {
  const everything = config({ google: on, apple: on, facebook: on }, { devMock: true })
  expect(enabledOAuthProviders(everything, 'ios')).toEqual(['apple', 'google', 'facebook'])
  expect(enabledOAuthProviders(everything, 'web')).toEqual(['google', 'apple', 'facebook'])
  // MODE is read at each call, so the same configuration now needs real ids, has none, and offers
  // nothing.
  vi.stubEnv('MODE', 'production')
  expect(enabledOAuthProviders(everything, 'web')).toEqual([])
  vi.unstubAllEnvs()
})

it('remembers the last answer and forgets a foreign one', () => {
  saveOAuthConfigCache(config({ google: on }))
  expect(readOAuthConfigCache()).toEqual(config({ google: on }))
  // Written past the cache: enabled is a string here, so readOAuthConfig turns the record down.
  localStorage.setItem('tarvo-oauth-config-v1', '{"enabled":"yes","providers":{}}')
  expect(readOAuthConfigCache()).toBeNull()
})
