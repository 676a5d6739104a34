import type { Cost } from '../billing/credits'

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
  status: 'draft' | 'reviewing' | 'approved' | 'rejected' | 'published' | 'expired' | 'offline'
  createdAt: number
  updatedAt: number
  publishedAt: number | null
  editVersion: number
  /** The earlier version that was made the newest again, or the work of another store. */
  copyOf?: number
  /** When the work went to the recycle bin. */
  deletedAt?: number
  /** Its tasks are listed and not summed up, as earlier services did it. */
  isListedOnly?: boolean
  /** Of a task's own copy of its works: what it plays, in order. */
  entries?: TaskEntry[]
}

/** A film that plays three times in a row has three of them. */
export interface TaskEntry {
  id: number
  /** The work that it came from. */
  workId: number
  type: string
  url: string
  /** Seconds. */
  duration: number
  /** As the merchant called it in this task; else it is called like its work. */
  title?: string
  /** The same for all media of a work that has several. */
  group?: string
}

/** Its progress follows from the time it started. */
export interface Generation {
  id: number
  accountId: number
  adId: number
  requestId: string
  /** The chat that ordered it, and its place there. */
  conversationId?: string
  messageId?: string
  startedAt: number
  /** Stays in the making, so that there is always one to look at. */
  isEndless?: boolean
  /** What it takes of the plan. Those of the seed are paid for. */
  cost?: Cost
  /** The provider's own words, when it is to fail. */
  failure: string
  images: string[]
  videos: { url: string; duration: number }[]
  visualBrief: string
}

/** A photo that the AI makes of a product. */
export interface ProductPhoto extends Generation {
  productId: number
  /** It came to its end, and the product has it if there was room. */
  isPlaced: boolean
}

export interface FavoriteCharacter {
  id: number
  accountId: number
  name: string
  url: string
  description: string
}
