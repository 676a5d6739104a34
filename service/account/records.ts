import type { AIConsentRecord } from '@/consents/api'
import type { OAuthProvider } from '@/core/platform/oauthConfig'
import type { UserInfo } from '@/core/stores/user'

export interface Account {
  id: number
  username: string
  /** Null for an account that only signs in with a social account. */
  passwordHash: string | null
  nickname: string
  avatarUrl: string
  email: string
  emailVerified: boolean
  phone: string
  role: UserInfo['role']
  merchantName: string
  profileVersion: number
  locale: string
  timezone: string
  deletionScheduledAt: number | null
  identities: Identity[]
}

/** A social account that signs in to a merchant's account. */
export interface Identity {
  provider: OAuthProvider
  subject: string
  email: string
  displayName: string
}

/** Tokens are kept as digests only. */
export interface Session {
  accountId: number
  access: string
  accessUntil: number
  refresh: string
  refreshUntil: number
  /** The tokens before the last refresh, in case its answer never reached the phone. */
  previousRefresh: { digest: string; until: number } | null
  endedElsewhere: boolean
}

/** A code that went to an e-mail address, and what is to happen when it comes back. */
export interface Challenge {
  id: string
  purpose: 'register' | 'reset' | 'email' | 'deletion'
  email: string
  code: string
  attempts: number
  resendAt: number
  expiresAt: number
  isCancelled: boolean
  /** When the right code came back. */
  usedAt?: number
  /** The account to be made. */
  form: { username: string; nickname: string; passwordHash: string } | null
  /** The account that was made. */
  accountId?: number
}

export interface Grant {
  purpose: 'reset' | 'deletion'
  accountId: number
  token: string
  until: number
}

export interface AIConsent {
  accountId: number
  version: string
  choice: AIConsentRecord['choice']
  decidedAt: string
  recordedAt: string
}
