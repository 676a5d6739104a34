import type { OAuthProvider, SocialCredential } from '@/core/platform/oauthConfig'
import { getPlatform } from '@/core/platform/platform'

/** A made-up social account, for trying the app where no provider can be asked. */
export interface MockIdentity {
  provider: OAuthProvider
  subject: string
  email: string
  displayName: string
}

/** To sign in as somebody, or to be bound to the account that is signed in: those two must not be the same one. */
export type MockPurpose = 'login' | 'bind'

export function suggestIdentity(
  provider: OAuthProvider,
  providerName: string,
  purpose: MockPurpose,
): MockIdentity {
  const isBound = purpose === 'bind'
  return {
    provider,
    subject: isBound ? `dev_${provider}_bind` : `dev_${provider}_1`,
    // Apple lets people keep theirs to themselves.
    email: provider === 'apple' ? '' : `${provider}_${isBound ? 'linked' : 'shop'}@example.com`,
    displayName: `${providerName} Shop`,
  }
}

export function typedCredential(identity: MockIdentity): SocialCredential {
  const { provider } = identity
  const displayName = identity.displayName.trim()
  const parts = [identity.subject.trim(), identity.email.trim(), displayName]
  return {
    provider,
    idToken: `devmock:${provider}:${parts.join('|')}`,
    displayName: displayName || undefined,
    platform: getPlatform(),
  }
}
