import { isId, isRecord } from '@/core/records'
import {
  GEN_TASK_STATUSES,
  GEN_TASK_TIMEOUT_MS,
  normalizeGenStage,
  type GenStage,
  type GenTaskStatus,
} from '@/generation/api'

/** A generation that the merchant started and the app follows. */
export interface GenTask {
  readonly taskId: number
  readonly adId: number
  readonly adName: string
  readonly kind: 'ad' | 'character'
  readonly templateKey?: string
  /** The display's task that it is made for. */
  readonly flow?: string
  readonly status: GenTaskStatus
  readonly stage: GenStage
  readonly errorMsg?: string
  /** By the service's clock where a page read it there: good for telling and sorting, not for measuring. */
  readonly startedAt: Date
  /** Milliseconds on the phone's clock, as are `updatedAt` and `notifyAt`. */
  readonly followedSince: number
  readonly doneAt?: Date
  readonly updatedAt?: number
  /** When the outcome became known. Only then is there a notice of it. */
  readonly notifyAt?: number
}

export function isActive({ status }: Pick<GenTask, 'status'>): boolean {
  return status === 'pending' || status === 'processing'
}

export function isOverdue({ followedSince }: Pick<GenTask, 'followedSince'>): boolean {
  return Date.now() - followedSince > GEN_TASK_TIMEOUT_MS
}

export function readDate(value: unknown): Date | undefined {
  if (typeof value !== 'string' && typeof value !== 'number' && !(value instanceof Date)) return undefined
  const date = new Date(value)
  return Number.isNaN(date.getTime()) ? undefined : date
}

function readGenTask(value: unknown): GenTask | null {
  if (!isRecord(value)) return null
  const [taskId, adId] = [Number(value.taskId), Number(value.adId)]
  const status = GEN_TASK_STATUSES.find((known) => known === value.status)
  const startedAt = readDate(value.startedAt)
  if (!isId(taskId) || !isId(adId) || !status || !startedAt) return null
  return {
    taskId,
    adId,
    adName: text(value.adName) ?? String(adId),
    kind: value.kind === 'character' ? 'character' : 'ad',
    templateKey: text(value.templateKey),
    flow: text(value.flow),
    status,
    stage: normalizeGenStage(value.stage),
    errorMsg: text(value.errorMsg),
    startedAt,
    followedSince: time(value.followedSince) ?? startedAt.getTime(),
    doneAt: readDate(value.doneAt),
    updatedAt: time(value.updatedAt),
    notifyAt: time(value.notifyAt),
  }
}

const text = (value: unknown) => (typeof value === 'string' && value ? value : undefined)
const time = (value: unknown) => (Number.isFinite(value) ? (value as number) : undefined)

export function readGenTasks(value: unknown): GenTask[] | null {
  return Array.isArray(value) ? value.map(readGenTask).filter((task) => task !== null) : null
}
