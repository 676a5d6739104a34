import { apiClient } from '@/core/http/client'
import { readOAuthConfig, type OAuthConfig } from '@/core/platform/oauthConfig'

/** Which social accounts the service takes. Null when it does not say. */
export function fetchOAuthConfig(): Promise<OAuthConfig | null> {
  return apiClient.get('/auth/oauth/config', { silent: true }).then(
    ({ data }) => readOAuthConfig(data),
    () => null,
  )
}
