/*
 * Follows a sign-in from the plugin's raw result to the credential for the service, with the
 * plugin itself mocked. It also covers when the plugin is initialized again, the refusal of a
 * provider that is not configured, and which failures count as cancelled.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { OAuthConfig } from './oauthConfig'
import { socialLogin } from './socialLogin'
import { isSocialLoginCancelled } from './socialLoginCancelled'

/**
 * Hoisted, because the mock factory below is moved above the imports and needs this object.
 */
const plugin = vi.hoisted(() => ({ initialize: vi.fn(), login: vi.fn() }))
vi.mock('./socialPlugin', () => ({ SocialLogin: plugin }))

const config: OAuthConfig = {
  enabled: true,
  providers: {
    google: { enabled: true, webClientId: 'web-id' },
    apple: { enabled: true, serviceId: 'service-id' },
    facebook: { enabled: true, appId: 'app-id' },
  },
}
/**
 * Sixteen random bytes, each written as two hex digits, give 32 characters.
 */
const nonce = expect.stringMatching(/^[0-9a-f]{32}$/)

beforeEach(() => {
  plugin.initialize.mockReset().mockResolvedValue(undefined)
  plugin.login.mockReset()
})

// An Apple access token counts as the authorization code only when it starts with "sealed:", so
// "plain" is dropped. Facebook gives its access token unless the login was limited; then the ID
// token and nonce go instead.
it.each([
  [
    'google',
    { responseType: 'online', idToken: 'id', profile: { name: ' Mei ' } },
    { idToken: 'id', nonce, displayName: 'Mei' },
  ],
  [
    'apple',
    {
      idToken: 'id',
      accessToken: { token: 'sealed:code' },
      profile: { givenName: 'Mei', familyName: 'Wong' },
    },
    { idToken: 'id', authorizationCode: 'sealed:code', nonce, displayName: 'Mei Wong' },
  ],
  [
    'apple',
    { idToken: 'id', accessToken: { token: 'plain' }, profile: { givenName: null, familyName: null } },
    { idToken: 'id', nonce },
  ],
  [
    'facebook',
    { idToken: 'id', accessToken: { token: 'access' }, profile: { name: 'Mei' } },
    { accessToken: 'access', displayName: 'Mei' },
  ],
  [
    'facebook',
    { idToken: 'id', accessToken: { token: 'access' }, isLimitedLogin: true, profile: {} },
    { idToken: 'id', nonce },
  ],
] as const)('%s: %o becomes what the service checks', async (provider, result, proof) => {
  plugin.login.mockResolvedValue({ provider, result })
  // toEqual treats an undefined field as absent, so a proof without a name or code still matches.
  expect(await socialLogin(provider, config, 'web')).toEqual({ provider, platform: 'web', ...proof })
})

it('prepares the plugin again only when the configuration has changed', async () => {
  plugin.login.mockResolvedValue({ result: { responseType: 'online', idToken: 'id', profile: {} } })
  const changed = { ...config, providers: { google: { enabled: true, webClientId: 'other' } } }
  // The first call initializes, the second finds the same options and skips it, the third differs
  // and initializes again. Android is used because the web sign-ins above have already filled the
  // module's memory for their own key.
  for (const given of [changed, changed, config]) await socialLogin('google', given, 'android')
  expect(plugin.initialize.mock.calls.map(([options]) => options.google.webClientId)).toEqual([
    'other',
    'web-id',
  ])
})

it('asks nobody for a provider without its ids', async () => {
  await expect(socialLogin('apple', config, 'android')).rejects.toThrow('not configured')
  // The refusal comes before the plugin is even imported.
  expect(plugin.login).not.toHaveBeenCalled()
})

it.each([
  [{ code: 'USER_CANCELLED' }, true],
  [new Error('The Popup Closed before it ended'), true],
  [{ error: 'com.apple.AuthenticationServices.AuthorizationError error 1001.' }, true],
  [new Error('Missing Google ID token'), false],
  [null, false],
])('%o means that the merchant thought better of it: %s', async (error, cancelled) => {
  expect(isSocialLoginCancelled(error)).toBe(cancelled)
  plugin.login.mockRejectedValue(error)
  // A null failure is thrown on as null, hence the optional access in the next line.
  const failure = await socialLogin('google', config, 'web').catch((caught: unknown) => caught)
  expect((failure as Error | null)?.name === 'SocialLoginCancelledError').toBe(cancelled)
})
