/** What the service keeps of a shop between two runs. Times are milliseconds since 1970 in the world's own clock. */
export interface State {
  seedVersion: number
  /** How far the world's clock runs ahead of the computer's. */
  clockAhead: number
  lastId: number
  accounts: Account[]
  sessions: Session[]
  challenges: Challenge[]
  resets: { token: string; email: string; until: number }[]
  legalConsents: { accountId: number; version: string; acceptedAt: string }[]
  aiConsents: AIConsent[]
}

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
  role: 'member' | 'admin' | 'super_admin'
  merchantName: string
  profileVersion: number
  locale: string
  timezone: string
  deletionScheduledAt: number | null
  identities: Identity[]
}

/** A social account that signs in to a merchant's account. */
export interface Identity {
  provider: 'google' | 'apple' | 'facebook'
  subject: string
  email: string
  displayName: string
}

/** A code that went to an e-mail address, and what is to happen when it comes back. */
export interface Challenge {
  id: string
  purpose: 'register' | 'reset'
  email: string
  code: string
  attempts: number
  resendAt: number
  expiresAt: number
  isCancelled: boolean
  /** The account to be made. */
  form: { username: string; nickname: string; passwordHash: string } | null
}

export interface AIConsent {
  accountId: number
  version: string
  choice: 'accepted' | 'declined' | 'revoked'
  decidedAt: string
  recordedAt: string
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
