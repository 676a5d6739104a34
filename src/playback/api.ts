import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { asText, isRecord } from '@/core/records'
import { readSchedule, readSchedules, type Schedule } from './schedule/schedule'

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

const KINDS = ['current', 'next', 'none'] as const

/** Null for an answer that does not say what is planned. */
export function readScheduleSummary(value: unknown): DeviceScheduleSummary | null {
  if (!isRecord(value)) return null
  const kind = KINDS.find((known) => known === value.kind)
  if (!kind) return null
  return {
    kind,
    schedule: readSchedule(value.schedule),
    startsAt: typeof value.startsAt === 'string' ? value.startsAt : null,
    activeCount: Number(value.activeCount) || 0,
    utcOffsetMinutes: Number(value.utcOffsetMinutes) || 0,
    serverTimezone: asText(value.serverTimezone),
  }
}

export function getDeviceScheduleSummary(id: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/devices/${id}/schedule-summary`, options), readScheduleSummary)
}

export interface TaskHistory {
  list: readonly Schedule[]
  /** There are older tasks than these. */
  truncated: boolean
  /** How far back it goes. */
  days: number
  /** The most tasks it lists. */
  limit: number
}

function readTaskHistory(value: unknown): TaskHistory | null {
  if (!isRecord(value)) return null
  return {
    list: readSchedules(value),
    truncated: value.truncated === true,
    days: Number(value.days) || 90,
    limit: Number(value.limit) || 50,
  }
}

export function listDeviceTaskHistory(id: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/devices/${id}/task-history`, options), readTaskHistory)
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
