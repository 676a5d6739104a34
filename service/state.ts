import type { Figure } from './artwork/characters'
import type { PictureName } from './artwork/pictures'
import type { Poster } from './artwork/poster'
import type { PaletteName } from './artwork/themes'

/** What the service keeps of a shop between two runs. Times are milliseconds since 1970 in the world's own clock. */
export interface State {
  seedVersion: number
  /** How far the world's clock runs ahead of the computer's. */
  clockAhead: number
  lastId: number
  accounts: Account[]
  sessions: Session[]
  challenges: Challenge[]
  grants: Grant[]
  legalConsents: { accountId: number; version: string; acceptedAt: string }[]
  aiConsents: AIConsent[]
  stores: Store[]
  displays: Display[]
  playbackTasks: PlaybackTask[]
  bindingAttempts: { id: string; accountId: number; uniqueCode: string; until: number }[]
  ads: Ad[]
  generations: Generation[]
  characters: FavoriteCharacter[]
  defaultCharacters: { accountId: number; source: string; id: number }[]
  feedback: Feedback[]
  media: Record<string, Medium>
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
  purpose: 'register' | 'reset' | 'email' | 'deletion'
  email: string
  code: string
  attempts: number
  resendAt: number
  expiresAt: number
  isCancelled: boolean
  /** The account to be made. */
  form: { username: string; nickname: string; passwordHash: string } | null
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

export interface Store {
  id: number
  accountId: number
  name: string
  industry: string
  address: string
  intro: string
  logoUrl: string
  images: string[]
}

export interface Display {
  id: number
  /** Null while nobody has bound it. */
  accountId: number | null
  storeId: number | null
  uniqueCode: string
  name: string
  placement: string
  orientation: 'portrait' | 'landscape' | ''
  screenResolution: string
  versionName: string
  firmwareVersion: string
  serialHash: string
  /** When it lost its connection; null while it is online. */
  offlineSince: number | null
  /** What happens when somebody looks an unbound display up or binds it. */
  pairing: 'ready' | 'unregistered' | 'code changes' | 'taken meanwhile'
}

/** One work that a display plays over a span of time. How far its delivery got follows from these times. */
export interface PlaybackTask {
  id: number
  accountId: number
  displayId: number
  adId: number
  acceptedAt: number
  startTime: number
  /** Null: until somebody stops it. */
  endTime: number | null
  priority: number
  /** Comes round again every day; only the seed has such tasks, so that the shop never stands still. */
  isDaily: boolean
}

/** One version of a work. Its fields are kept as the app sent them. */
export interface Ad {
  id: number
  accountId: number
  /** The first version of the same work. */
  workId: number
  versionNo: number
  requestId: string
  name: string
  storeId: number
  adType: string
  aspectRatio: string
  coverUrl: string
  contentData: unknown
  templateData: unknown
  templateId: number
  templateKey: string
  templateRevision: number
  status: 'draft' | 'published' | 'offline'
  createdAt: number
  updatedAt: number
  publishedAt: number | null
  editVersion: number
}

/** Its progress follows from the time it started. */
export interface Generation {
  id: number
  accountId: number
  adId: number
  requestId: string
  startedAt: number
  /** The provider's own words, when it is to fail. */
  failure: string
  images: string[]
  videos: { url: string; duration: number }[]
  visualBrief: string
}

export interface FavoriteCharacter {
  id: number
  accountId: number
  name: string
  url: string
  description: string
}

export interface Feedback {
  id: number
  accountId: number
  requestId: string
  createdAt: number
  fields: Record<string, string>
}

/** A picture or film under an address of its own. Only what a merchant uploaded has bytes that are kept. */
export type Medium =
  | { kind: 'picture'; picture: PictureName; palette: PaletteName }
  | { kind: 'poster'; poster: Poster; photo?: string }
  | { kind: 'character'; figure: Figure }
  | { kind: 'film'; picture: PictureName; shape: 'landscape' | 'portrait' }
  | { kind: 'upload'; type: string }
