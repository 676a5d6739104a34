import { getOAuthConfig } from '@/core/api/auth'
import { readOAuthConfig, type OAuthConfig } from '@/core/platform/oauthConfig'

/** Which social accounts the service takes. Null when it does not say. */
export async function fetchOAuthConfig(): Promise<OAuthConfig | null> {
  const answer = await getOAuthConfig().catch(() => null)
  return readOAuthConfig(answer?.data)
}
