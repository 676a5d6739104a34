import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { isRecord, readEach } from '@/core/records'
import type { TaskItem } from '../delivery/taskItem'
import { readSchedule, type Schedule } from './schedule'

/** A task with everything that its own page tells. */
export interface TaskDetail {
  task: Schedule | null
  items?: readonly TaskItem[]
  editable?: boolean
  group?: 'running' | 'upcoming' | 'history' | (string & {})
  /** The timed insert that this task gives way to. */
  suspendedBy?: { name: string; endTime: string } | null
  /** Of a timed insert: what goes on after it. */
  resumeAfter?: { name: string } | null
  /** The last change that concerns this task. */
  change?: {
    kind: string
    createdAt: string
    cancellable: boolean
    restorable: boolean
    operationId: string
  } | null
}

export function readTaskDetail(value: unknown): TaskDetail | null {
  if (!isRecord(value)) return null
  return { ...value, task: readSchedule(value.task), items: readEach(value.items, readTaskItem) }
}

function readTaskItem(value: unknown): TaskItem | null {
  return isRecord(value) && Array.isArray(value.assetIds) ? (value as unknown as TaskItem) : null
}

/** Without a task where it is gone. */
export function getDeviceTask(id: number, scheduleId: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/devices/${id}/tasks/${scheduleId}`, options), readTaskDetail)
}
