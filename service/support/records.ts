import type { FeedbackSubmission } from '@/core/api/feedback'

export interface Feedback {
  id: number
  accountId: number
  createdAt: number
  submission: FeedbackSubmission
}
