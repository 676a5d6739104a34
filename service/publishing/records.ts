import type { ConflictMode } from '@/tasks/impact/plans'

/** A change that a merchant made to what displays play, with what stood before, so that it can be taken back. */
export interface PlaybackChange {
  operationId: string
  /** A request that comes again gives this change again. */
  requestId: string
  accountId: number
  kind: 'task' | 'insert' | 'publish' | 'batch' | 'restore'
  /** How tasks in the way were treated; empty without any. Of a batch, "replace" where one display did so. */
  mode: ConflictMode | ''
  name: string
  createdAt: number
  cancelledAt: number | null
  /** The tasks that it made, filled or brought back. */
  taskIds: number[]
  /** The tasks that gave way. */
  affected: AffectedTask[]
  /** With the kind "restore": the change whose tasks it brought back; otherwise empty. */
  restoreOf: string
  /** The restore that brought its tasks back; empty while there is none. */
  restoredBy: string
}

/** A new task as a merchant decided about it. */
export interface TaskWish {
  kind: 'task'
  mode: ConflictMode | ''
  /** Null: at once. */
  start: number | null
  /** In milliseconds; null: until somebody stops it. */
  lasts: number | null
}

/** The same for many displays, each with its own way to treat the tasks in the way. */
export interface BatchWish extends Pick<TaskWish, 'start' | 'lasts'> {
  kind: 'batch'
  modes: { displayId: number; mode: TaskWish['mode'] }[]
}

/** Works that go into a task, between the media that the merchant saw in it. */
export interface InsertionWish {
  kind: 'insert'
  taskId: number
  /** The medium before which they come; without one they come last. */
  before: number | undefined
  /** The media whose place they take. */
  leaving: number[]
}

/** What is done once a review lets it through. */
export type HeldChange = (TaskWish | BatchWish | InsertionWish) & {
  works: { adId: number; imageSeconds: number; videoPlays: number }[]
}

export interface AffectedTask {
  taskId: number
  /** Its end before and after the change; null: until somebody stops it, as all do that come round every day. */
  endBefore: number | null
  endAfter: number | null
  /** It had not begun and will not. */
  isDropped: boolean
}
