import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readSchedules, type Schedule } from './schedule/schedule'
import type { TaskDetail } from './schedule/taskDetail'

const silent = { silent: true }

/** The display's tasks, whichever way the service lists them. */
export async function listDeviceSchedules(id: number, options?: ApiRequestOptions) {
  const answer = await apiClient.get(path`/devices/${id}/schedules`, options)
  return { ...answer, data: readSchedules(answer.data) }
}

/** What the service itself says a display plays. */
export interface DeviceScheduleSummary {
  kind: 'current' | 'next' | 'none'
  schedule: Schedule | null
  startsAt: string | null
  activeCount: number
  /** Minutes east of UTC of the time zone in which the service reads task times. */
  utcOffsetMinutes: number
  serverTimezone: string
}

export function getDeviceScheduleSummary(id: number, options?: ApiRequestOptions) {
  return apiClient.get<DeviceScheduleSummary>(path`/devices/${id}/schedule-summary`, options)
}

export interface TaskHistory {
  list: Schedule[]
  /** There are older tasks than these. */
  truncated?: boolean
  /** How far back it goes; 90 when absent. */
  days?: number
  /** The most tasks it lists; 50 when absent. */
  limit?: number
}

export function listDeviceTaskHistory(id: number, options?: ApiRequestOptions) {
  return apiClient.get<TaskHistory>(path`/devices/${id}/task-history`, options)
}

export function getDeviceTask(id: number, scheduleId: number, options?: ApiRequestOptions) {
  return apiClient.get<TaskDetail>(path`/devices/${id}/tasks/${scheduleId}`, options)
}

export function stopDeviceTask(id: number, scheduleId: number) {
  return apiClient.post(path`/devices/${id}/tasks/${scheduleId}/stop`, {}, silent)
}

export function cancelDeviceTask(id: number, scheduleId: number) {
  return apiClient.post(path`/devices/${id}/tasks/${scheduleId}/cancel`, {}, silent)
}

export function retryTaskDelivery(id: number, scheduleId: number, attemptId: string | number | undefined) {
  return apiClient.post(path`/devices/${id}/tasks/${scheduleId}/retry-delivery`, { attemptId }, silent)
}

/** The service refuses a change when the task no longer holds the assets that the merchant saw. */
interface ItemChange {
  expectAssetIds: readonly number[]
  assetIds: readonly number[]
}

export type ItemEdit = ItemChange & { title: string } & ({ videoPlays: number } | { imageSeconds: number })

export function editScheduleItems(scheduleId: number, edit: ItemEdit) {
  return apiClient.post(path`/schedules/${scheduleId}/items/edit`, edit, silent)
}

export function removeScheduleItems(scheduleId: number, removal: ItemChange) {
  return apiClient.post(path`/schedules/${scheduleId}/items/remove`, removal, silent)
}

export function sendTaskChangeEvents(events: readonly object[]) {
  return apiClient.post('/task-changes/events', { events }, silent)
}
