import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { readEach, isId, isRecord } from '@/core/records'
import { readDelivery, type Delivery } from '@/playback/delivery/delivery'
import { readRestorePlan } from '../impact/plans'

/** What became of one change to what displays play. Times are ISO 8601 texts. */
export interface TaskChange {
  /** A change that was submitted from a phone is also found by the id of its request. */
  operationId: string
  kind: 'task' | 'insert' | 'publish' | 'restore' | 'batch' | (string & {})
  /** Any other value: saved, and the display has yet to read it. */
  phase: 'pending_effect' | 'recovering' | 'applied' | 'played' | 'cancelled' | 'ended' | (string & {})
  /** Why it is recovering; any other value means that the receipt is overdue. */
  reason?: 'device_offline' | 'device_failed' | 'device_stopped' | (string & {})
  /** With the phase "pending_effect". Its content joins the display's playlist one hour before. */
  effectiveAt?: string
  /** How tasks in the way were treated. */
  mode?: string
  name?: string
  createdAt: string
  /** From before changes were recorded: only its tasks and their receipts are known. */
  legacy?: boolean
  cancellable?: boolean
  /** The remaining time of the tasks that it replaced can come back. */
  restorable?: boolean
  /** The change that brought them back. */
  restoredBy?: string
  /** Of a restore: the change whose tasks it brings back. */
  restoreOf?: string
  tasks: readonly ChangedTask[]
  /** Tasks from before that it replaced, shortened, cancelled or ended. */
  affected: readonly ChangedTask[]
}

export interface ChangedTask {
  deviceId: number
  deviceName: string
  storeName: string
  scheduleId: number
  name?: string
  role: 'created' | 'content' | 'restored' | 'replaced' | 'ended' | (string & {})
  startTime: string
  /** May be open. */
  endTime?: string
  /** Set once it has ended. */
  endReason?: string
  /** The display has told that it applies this change. */
  applied?: boolean
  pendingApply?: boolean
  delivery?: Delivery | null
  /** Of an affected task. */
  before?: { endTime?: string }
  /** Of an affected task: "cancelled" when it will not run, else when it ends now. */
  after?: { status?: string; endTime?: string }
}

function readTaskChange(value: unknown): TaskChange | null {
  if (!isRecord(value) || typeof value.operationId !== 'string' || !value.operationId) return null
  const tasks = readEach(value.tasks, readChangedTask)
  return { ...(value as unknown as TaskChange), tasks, affected: readEach(value.affected, readChangedTask) }
}

function readChangedTask(value: unknown): ChangedTask | null {
  if (!isRecord(value) || !isId(value.deviceId) || !isId(value.scheduleId)) return null
  return { ...(value as unknown as ChangedTask), delivery: readDelivery(value.delivery) }
}

const silent = { silent: true }

export function getTaskChange(operationId: string) {
  return readAnswer(apiClient.get(path`/task-changes/${operationId}`, silent), readTaskChange)
}

/** The change as it stands then. */
export function cancelTaskChange(operationId: string) {
  return readAnswer(apiClient.post(path`/task-changes/${operationId}/cancel`, {}, silent), readTaskChange)
}

/** What bringing back the tasks that it replaced would do. */
export function getRestorePlan(operationId: string) {
  return readAnswer(apiClient.get(path`/task-changes/${operationId}/restore-plan`, silent), readRestorePlan)
}

/** The id of the change that brings them back. */
export function restoreTaskChange(operationId: string, body: { planToken: string; requestId: string }) {
  return readAnswer(apiClient.post(path`/task-changes/${operationId}/restore`, body, silent), (answer) =>
    isRecord(answer) && typeof answer.operationId === 'string' ? answer.operationId : null,
  )
}
