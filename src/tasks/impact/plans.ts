import { readEach, isId, isRecord } from '@/core/records'

// What the service answers when it is asked what a change would do. Times are ISO 8601 texts.

/** How a new task can treat those that already use its time. */
export const CONFLICT_MODES = ['temporary', 'queue', 'replace'] as const
export type ConflictMode = (typeof CONFLICT_MODES)[number]

/** An existing task that a new one overlaps. */
export interface PlanConflict {
  scheduleId: number
  adName: string
  startTime: string
  /** May be open. */
  endTime?: string
  running?: boolean
  /** It is a timed insert itself. */
  temporary?: boolean
}

export interface OfferedMode {
  value: ConflictMode | (string & {})
  /** Only true lets a merchant choose it. */
  enabled?: boolean
  /** Why it cannot be chosen. */
  reason?: string
}

/** A new task on one display. */
export interface TaskPlan {
  /** Sent back with the change; another token means that the plan is another one. */
  token: string
  previewVersion?: string
  deviceId: number
  conflicts: readonly PlanConflict[]
  startAt: string
  endAt?: string
  /** When it would play behind the others; empty when it cannot. */
  queueStartAt?: string
  queueEndAt?: string
  unaffectedCount?: number
  /** What is expected to go on after a timed insert. */
  resume?: { adName: string } | null
  modes?: readonly OfferedMode[]
  /** The older name of `modes`. */
  choices?: readonly OfferedMode[]
  review?: { required: boolean }
}

/** Works that join a task, or take the place of one of its assets. */
export interface InsertPlan {
  scheduleId: number
  deviceId?: number
  name: string
  token: string
  previewVersion?: string
  /** In playing order. */
  assets: readonly PlannedAsset[]
  startTime: string
  endTime?: string
  running?: boolean
  temporary?: boolean
  unaffectedCount: number
  review?: { required: boolean }
}

export interface PlannedAsset {
  id: number
  type: 'image' | 'video' | (string & {})
  url?: string
  /** Seconds that a picture stays. */
  duration?: number
}

/** An earlier change taken back. */
export interface RestorePlan {
  /** False: there is nothing to take back. */
  restorable: boolean
  token: string
  previewVersion: string
  name: string
  unaffected: number
  serverTime: string
  items: readonly RestoredTask[]
}

export interface RestoredTask {
  scheduleId: number
  name: string
  deviceId: number
  deviceName: string
  /** Its remaining time comes back, or it is the task that had taken its place and ends; any other value: skipped. */
  effect: 'restore' | 'end' | (string & {})
  currentStatus?: string
  startTime: string
  currentEnd?: string
  restoreFrom?: string
  restoreTo?: string
  missedFrom?: string
  missedTo?: string
  /** Why it is skipped. */
  reason?: string
  /** With the reason "conflict": the task that has the time now. */
  conflictName?: string
}

// A plan without a token cannot be confirmed, so it is none.

export function readTaskPlan(value: unknown): TaskPlan | null {
  if (!isPlan(value)) return null
  const conflicts = readEach(value.conflicts, (one) =>
    hasId(one, 'scheduleId') ? (one as PlanConflict) : null,
  )
  return { ...(value as unknown as TaskPlan), conflicts }
}

export function readInsertPlan(value: unknown): InsertPlan | null {
  if (!isPlan(value) || !hasId(value, 'scheduleId')) return null
  const assets = readEach(value.assets, (one) => (hasId(one, 'id') ? (one as PlannedAsset) : null))
  return { ...(value as unknown as InsertPlan), assets }
}

export function readRestorePlan(value: unknown): RestorePlan | null {
  // There may be nothing to take back, and so nothing to confirm.
  if (!isRecord(value) || (value.restorable !== false && !isPlan(value))) return null
  const items = readEach(value.items, (one) => (hasId(one, 'scheduleId') ? (one as RestoredTask) : null))
  return { ...(value as unknown as RestorePlan), items }
}

const isPlan = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) && typeof value.token === 'string' && value.token !== ''

const hasId = (value: unknown, name: string): value is object => isRecord(value) && isId(value[name])
