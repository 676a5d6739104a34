import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer, readAnswerIfAny } from '@/core/http/readAnswer'
import type { OAuthProvider, SocialCredential } from '@/core/platform/oauthConfig'
import { asRecord, asText, isRecord, readEach } from '@/core/records'

export interface OAuthIdentity {
  provider: OAuthProvider
  email: string
  displayName: string
}

/** The social accounts that open an account here. */
export interface OAuthIdentities {
  identities: OAuthIdentity[]
  /** Absent where the service does not say. */
  hasPassword?: boolean
  /** Which providers the service takes. */
  providers: Readonly<Record<string, unknown>>
}

function readIdentity(value: unknown): OAuthIdentity | null {
  if (!isRecord(value)) return null
  const { provider, email, displayName } = value
  return { provider: provider as OAuthProvider, email: asText(email), displayName: asText(displayName) }
}

function readIdentities(value: unknown): OAuthIdentities | null {
  if (!isRecord(value)) return null
  const { identities, hasPassword, providers } = value
  return {
    identities: readEach(identities, readIdentity),
    hasPassword: typeof hasPassword === 'boolean' ? hasPassword : undefined,
    providers: asRecord(providers),
  }
}

export function listOAuthIdentities() {
  return readAnswer(apiClient.get('/auth/oauth/identities', { silent: true }), readIdentities)
}

export function bindOAuthIdentity(credential: SocialCredential) {
  return readAnswerIfAny(apiClient.post('/auth/oauth/bind', credential), readIdentities)
}

export function deleteOAuthIdentity(provider: OAuthProvider) {
  return readAnswerIfAny(apiClient.delete(path`/auth/oauth/identities/${provider}`), readIdentities)
}
