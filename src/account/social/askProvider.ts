import type { OAuthConfig, OAuthProvider, SocialCredential } from '@/core/platform/oauthConfig'

/** Lets a provider say who the merchant is. Its code is large and comes with the first question. */
export async function askProvider(provider: OAuthProvider, config: OAuthConfig): Promise<SocialCredential> {
  const { socialLogin } = await import('@/core/platform/socialLogin')
  return socialLogin(provider, config)
}
