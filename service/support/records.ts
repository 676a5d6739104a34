import type { FeedbackSubmission } from '@/support/api'

export interface Feedback {
  id: number
  accountId: number
  createdAt: number
  submission: FeedbackSubmission
}
