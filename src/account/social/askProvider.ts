import type { OAuthProvider, SocialCredential } from '@/core/api/auth'
import type { OAuthConfig } from '@/core/platform/oauthConfig'

/** Lets the merchant prove who she is to a provider. Its code is large and comes with the first question. */
export async function askProvider(provider: OAuthProvider, config: OAuthConfig): Promise<SocialCredential> {
  const { socialLogin } = await import('@/core/platform/socialLogin')
  return socialLogin(provider, config)
}
