import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { isId, isRecord, readEach } from '@/core/records'
import type { TimingBody } from '../form/timing'
import type { TaskItemBody } from '../form/useTaskForm'
import { readTaskPlan, type ConflictMode, type TaskPlan } from '../impact/plans'
import { inPhoneTime, withReviewAware } from '../publishing'

// One new task for many displays: all of them get it, or none.

export const MAX_BATCH_DEVICES = 50

/** A display in the store where it was chosen. Once it hangs in another one, nothing is published to it. */
export interface BatchTarget {
  deviceId: number
  storeId: number
}

export interface BatchPlan {
  targets: readonly BatchPlanTarget[]
  review?: { required: boolean }
}

export interface BatchPlanTarget {
  deviceId: number
  /** With anything but "ok" the display cannot take the task. */
  status: 'ok' | 'device_unavailable' | 'store_changed' | (string & {})
  plan: TaskPlan | null
}

/** What is sent, and sent again exactly so while nobody knows what became of it. */
export interface BatchSubmission extends TimingBody {
  /** The service makes nothing twice for one id. */
  batchId: string
  name: string
  items: readonly TaskItemBody[]
  targets: readonly SubmittedTarget[]
}

export interface SubmittedTarget {
  deviceId: number
  expectStoreId: number
  planToken: string
  /** Empty where no task is in the way. */
  resolution: ConflictMode | ''
}

export interface TaskBatch {
  batchId: string
  /** "reviewing": no display gets anything before its content was approved. The last two: that was turned down. */
  state: 'submitted' | 'reviewing' | 'rejected' | 'deleted' | (string & {})
  reviewId?: number
  targets: readonly TaskBatchTarget[]
}

export interface TaskBatchTarget extends BatchTarget {
  deviceName?: string
  storeName?: string
  /** The task that was made on it. */
  scheduleId?: number
}

const hasDeviceId = (value: unknown): value is Record<string, unknown> & { deviceId: number } =>
  isRecord(value) && isId(value.deviceId)

function readBatchPlan(value: unknown): BatchPlan | null {
  if (!isRecord(value) || !Array.isArray(value.targets)) return null
  const targets = readEach(value.targets, (target): BatchPlanTarget | null => {
    if (!hasDeviceId(target) || typeof target.status !== 'string') return null
    return { deviceId: target.deviceId, status: target.status, plan: readTaskPlan(target.plan) }
  })
  return { ...value, targets }
}

function readTaskBatch(value: unknown): TaskBatch | null {
  if (!isRecord(value) || typeof value.batchId !== 'string' || typeof value.state !== 'string') return null
  const targets = readEach(value.targets, (target) =>
    hasDeviceId(target) ? (target as unknown as TaskBatchTarget) : null,
  )
  return { ...(value as unknown as TaskBatch), targets }
}

/** What the task would do on each display. */
export function planTaskBatch(timing: TimingBody, targets: readonly BatchTarget[]) {
  const body = {
    ...timing,
    targets: targets.map(({ deviceId, storeId }) => ({ deviceId, expectStoreId: storeId })),
  }
  return readAnswer(apiClient.post('/task-batches/plan', body, inPhoneTime()), readBatchPlan)
}

export function createTaskBatch(submission: BatchSubmission, timeZone?: string) {
  const answer = apiClient.post('/task-batches', withReviewAware(submission), inPhoneTime(timeZone))
  return readAnswer(answer, readTaskBatch)
}

export function getTaskBatch(batchId: string) {
  return readAnswer(apiClient.get(path`/task-batches/${batchId}`, { silent: true }), readTaskBatch)
}
