import type { RouteLocationRaw } from 'vue-router'
import { asRecord, asText, isId, isRecord } from '@/core/records'
import { isReviewPending } from './reviewTexts'

// How the pages that change what a display plays find out that their change waits for a review.

export function publishReviewRoute(reviewId: number, deviceId?: number): RouteLocationRaw {
  return { path: `/publish-reviews/${reviewId}`, query: deviceId ? { deviceId: String(deviceId) } : {} }
}

/** The review that a change became. */
export function reviewOfResponse(answer: unknown): { id: number; state: string } | null {
  const { id, state } = asRecord(asRecord(answer).review)
  return isId(id) ? { id, state: asText(state) } : null
}

const SUBMITTED = new Map([
  ['insert', 'pr.submittedInsert'],
  ['publish', 'pr.submittedPublish'],
])

export function reviewSubmittedKey(kind: string, state: string): string {
  if (state && !isReviewPending(state)) return 'pr.submittedSettled'
  return SUBMITTED.get(kind) ?? 'pr.submittedTask'
}

const ERROR_CODES = [
  'publish_review_upgrade',
  'publish_review_duplicate',
  'publish_review_legacy',
  'publish_review_stale',
  'publish_review_state',
  'publish_review_source_deleted',
] as const
export type PublishReviewErrorCode = (typeof ERROR_CODES)[number]

/** Why the review refused something; empty for every other failure. */
export function publishReviewErrorCode(error: unknown): PublishReviewErrorCode | '' {
  if (!isRecord(error) || !Number.isInteger(error.code)) return ''
  const { errorCode } = asRecord(error.data)
  return ERROR_CODES.find((known) => known === errorCode) ?? ''
}

/** The review that already holds the same change, or 0. */
export function reviewIdOfError(error: unknown): number {
  const { reviewId } = asRecord(asRecord(error).data)
  const id = typeof reviewId === 'string' ? Number(reviewId) : reviewId
  return isId(id) ? id : 0
}
