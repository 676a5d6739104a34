import { phoneTimeZone } from '@/core/format/time'
import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'

const silent = { silent: true }

/** For a body whose times are those of the phone's clock, which may run by another zone than the account. */
const inPhoneTime = () => ({ silent: true, headers: { 'X-Timezone': phoneTimeZone() || 'UTC' } })

/** What became of a change to what a display plays. */
export interface PublishedChange {
  operationId?: string
  schedule?: { id: number }
  /** The service holds the change until somebody has looked at its content. */
  review?: { id: number; state: string } | null
}

/** Tells the service that this app understands a change held for review. */
export function withReviewAware<T extends object>(body: T): T & { reviewAware: true } {
  return { ...body, reviewAware: true }
}

export function publishAd(id: number, body: object) {
  return apiClient.post<PublishedChange>(path`/ads/${id}/publish`, withReviewAware(body), inPhoneTime())
}

export function insertIntoSchedule(scheduleId: number, body: object) {
  return apiClient.post<PublishedChange>(path`/schedules/${scheduleId}/insert`, withReviewAware(body), silent)
}

export function createDeviceTask(deviceId: number, body: object) {
  return apiClient.post<PublishedChange>(
    path`/devices/${deviceId}/tasks`,
    withReviewAware(body),
    inPhoneTime(),
  )
}

/** T is the service's plan of adding works to a task. */
export function getInsertPlan<T>(scheduleId: number) {
  return apiClient.get<T>(path`/schedules/${scheduleId}/insert-plan`, silent)
}

/** T is the service's plan of a new task. */
export function planDeviceTask<T>(deviceId: number, body: object) {
  return apiClient.post<T>(path`/devices/${deviceId}/task-plan`, body, inPhoneTime())
}
