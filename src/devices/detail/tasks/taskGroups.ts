import { taskEndedAt } from '@/playback/delivery/delivery'
import type { PublishReview } from '@/playback/reviews/publishReview'
import { isScheduleStarted } from '@/playback/schedule/playing'
import { readTime, type Schedule } from '@/playback/schedule/schedule'

export const TASK_FILTERS = ['all', 'running', 'upcoming', 'history'] as const
export type TaskFilter = (typeof TASK_FILTERS)[number]
export type TaskGroupId = Exclude<TaskFilter, 'all'>

export function readTaskFilter(value: unknown): TaskFilter {
  return TASK_FILTERS.find((filter) => filter === value) ?? 'all'
}

export type TaskViewItem =
  { key: string; kind: 'task'; task: Schedule } | { key: string; kind: 'review'; review: PublishReview }

const taskItem = (task: Schedule): TaskViewItem => ({ key: `task-${task.id}`, kind: 'task', task })
const reviewItem = (review: PublishReview): TaskViewItem => ({
  key: `review-${review.id}`,
  kind: 'review',
  review,
})

/** What is known of a display's tasks and of the changes that were held for review, each newest first as it came. */
export interface KnownTasks {
  schedules: readonly Schedule[]
  activeReviews: readonly PublishReview[]
  endedTasks: readonly Schedule[]
  settledReviews: readonly PublishReview[]
}

export type TaskGroups = Readonly<Record<TaskGroupId, readonly TaskViewItem[]>>

export function taskGroups(known: KnownTasks, now: number): TaskGroups {
  const inOrder = [...known.schedules].sort(
    (a, b) => (a.playOrder ?? 0) - (b.playOrder ?? 0) || readTime(a.startTime) - readTime(b.startTime),
  )
  const isRunning = (task: Schedule) => isScheduleStarted(task, now)
  return {
    running: inOrder.filter(isRunning).map(taskItem),
    upcoming: [
      ...known.activeReviews.map(reviewItem),
      ...inOrder.filter((task) => !isRunning(task)).map(taskItem),
    ],
    history: mergeByRecency(known.endedTasks.map(taskItem), known.settledReviews.map(reviewItem)),
  }
}

const timeOf = (item: TaskViewItem) =>
  readTime(item.kind === 'task' ? taskEndedAt(item.task) : item.review.updatedAt) || 0

/** Each list keeps its own order. At the same time, the task comes first. */
function mergeByRecency(tasks: readonly TaskViewItem[], reviews: readonly TaskViewItem[]): TaskViewItem[] {
  const merged: TaskViewItem[] = []
  let next = 0
  for (const review of reviews) {
    for (let task = tasks[next]; task && timeOf(task) >= timeOf(review); task = tasks[++next]) {
      merged.push(task)
    }
    merged.push(review)
  }
  return [...merged, ...tasks.slice(next)]
}

/** Which of its parts have been read. */
export type KnownGroups = Readonly<Record<TaskGroupId, boolean>>

/** How many tasks stand behind each filter; a dash while that is not known. */
export function taskCounts(groups: TaskGroups, isKnown: KnownGroups): Record<TaskFilter, string> {
  const ids = ['running', 'upcoming', 'history'] as const
  const tell = (...counted: TaskGroupId[]) =>
    counted.every((id) => isKnown[id]) ? String(counted.reduce((sum, id) => sum + groups[id].length, 0)) : '—'
  return { all: tell(...ids), running: tell('running'), upcoming: tell('upcoming'), history: tell('history') }
}
