import type { ReviewEvent, ReviewTiming } from '@/playback/reviews/publishReview'
import type { HeldChange } from '../publishing/records'

/** A change that waits until its content has been looked at. Its state is what happened to it last. */
export interface PublishReview {
  id: number
  accountId: number
  /** Of the submission that it holds. */
  requestId?: string
  name: string
  kind: 'task' | 'insert' | 'publish' | 'batch'
  timing: ReviewTiming
  adIds: number[]
  displayIds: number[]
  /** In their order; those of the future have not happened yet. */
  events: { action: ReviewEvent['action']; at: number; reason?: string }[]
  held?: HeldChange
  /** The change that it became. */
  operationId?: string
}
