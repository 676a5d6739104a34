import type { FeedbackSubmission } from '@/support/api'

export interface Feedback {
  id: number
  accountId: number
  createdAt: number
  submission: FeedbackSubmission
  isResolved?: boolean
  /** Its words are gone, as their time was over. */
  isRemoved?: boolean
  /** In place of the answer that everybody gets. */
  reply?: string
}
