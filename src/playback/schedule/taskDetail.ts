import type { TaskItem } from '../delivery/taskItem'
import type { Schedule } from './schedule'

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
