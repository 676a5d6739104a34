import { phoneTimeZone } from '@/core/format/time'
import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord, isId } from '@/core/records'
import { reviewOfResponse } from '@/playback/reviews/heldForReview'
import { readInsertPlan, readTaskPlan } from './impact/plans'

const silent = { silent: true }

/**
 * For a body whose times are those of the phone's clock, which may run by another zone than the account. What is sent
 * again names the zone of its first time: the merchant may have landed elsewhere since.
 */
export const inPhoneTime = (timeZone = phoneTimeZone()) => ({
  ...silent,
  headers: { 'X-Timezone': timeZone || 'UTC' },
})

/** The service's answer to a change to what a display plays. */
export interface PublishedChange {
  operationId?: string
  schedule?: { id: number }
  /** The service holds the change until somebody has looked at its content. */
  review?: { id: number; state: string } | null
}

/** What a change to what a display plays has become. */
export type Published =
  | { kind: 'review'; reviewId: number; state: string }
  /** There is a record of the change. */
  | { kind: 'changed'; operationId: string }
  /** There is none; the task is 0 where the service does not name it. */
  | { kind: 'made'; scheduleId: number }

export function readPublished(answer: unknown): Published {
  const review = reviewOfResponse(answer)
  if (review) return { kind: 'review', reviewId: review.id, state: review.state }
  const { operationId, schedule } = asRecord(answer)
  if (typeof operationId === 'string' && operationId) return { kind: 'changed', operationId }
  const scheduleId = Number(asRecord(schedule).id)
  return { kind: 'made', scheduleId: isId(scheduleId) ? scheduleId : 0 }
}

/** Tells the service that this app understands a change held for review. */
export function withReviewAware<T extends object>(body: T): T & { reviewAware: true } {
  return { ...body, reviewAware: true }
}

export function publishAd(id: number, body: object) {
  const answer = apiClient.post(path`/ads/${id}/publish`, withReviewAware(body), inPhoneTime())
  return readAnswer(answer, readPublished)
}

export function insertIntoSchedule(scheduleId: number, body: object) {
  const answer = apiClient.post(path`/schedules/${scheduleId}/insert`, withReviewAware(body), silent)
  return readAnswer(answer, readPublished)
}

export function createDeviceTask(deviceId: number, body: object, timeZone?: string) {
  const answer = apiClient.post(
    path`/devices/${deviceId}/tasks`,
    withReviewAware(body),
    inPhoneTime(timeZone),
  )
  return readAnswer(answer, readPublished)
}

/** What adding works to a task would do. */
export function getInsertPlan(scheduleId: number) {
  return readAnswer(apiClient.get(path`/schedules/${scheduleId}/insert-plan`, silent), readInsertPlan)
}

/** What a new task would do. */
export function planDeviceTask(deviceId: number, body: object) {
  return readAnswer(apiClient.post(path`/devices/${deviceId}/task-plan`, body, inPhoneTime()), readTaskPlan)
}
