import type { CharacterRef } from '@/core/api/characters'
import type { Account, AIConsent, Challenge, Grant, Session } from '../account/records'
import type { Ad, FavoriteCharacter, Generation, ProductPhoto } from '../ads/records'
import type { Order, PointsMovement, Subscription } from '../billing/records'
import type { Conversation } from '../conversations/records'
import type { Display, PlaybackTask, SettingsLock } from '../displays/records'
import type { Medium } from '../media/records'
import type { NoticeBox } from '../notices/records'
import type { PlaybackChange } from '../publishing/records'
import type { PublishReview } from '../reviews/records'
import type { Product, ProductCategory, Store } from '../shop/records'
import type { Feedback } from '../support/records'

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
  products: Product[]
  productCategories: ProductCategory[]
  displays: Display[]
  /** A display without one has never had a passcode. */
  settingsLocks: SettingsLock[]
  playbackTasks: PlaybackTask[]
  bindingAttempts: { id: string; accountId: number; uniqueCode: string; until: number }[]
  publishReviews: PublishReview[]
  playbackChanges: PlaybackChange[]
  /** Submissions that were not heard the first time, by their request ids. */
  lostSubmissions: string[]
  ads: Ad[]
  generations: Generation[]
  conversations: Conversation[]
  productPhotos: ProductPhoto[]
  characters: FavoriteCharacter[]
  defaultCharacters: (CharacterRef & { accountId: number })[]
  feedback: Feedback[]
  noticeBoxes: NoticeBox[]
  subscriptions: Subscription[]
  /** The newest first, as are the points. */
  orders: Order[]
  pointsHistory: PointsMovement[]
  /** The accounts that have waved the offer of the plans away. */
  promotionDeclinedBy: number[]
  /** The newest first. */
  templateFavorites: { accountId: number; key: string }[]
  media: Record<string, Medium>
}
