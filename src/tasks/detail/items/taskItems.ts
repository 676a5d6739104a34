import type { TaskItem } from '@/playback/delivery/taskItem'
import type { TaskDetail } from '@/playback/schedule/taskDetail'

/** The assets of a task in the order in which it plays them. The service compares every change with them. */
export function expectedAssets({ task }: TaskDetail): number[] {
  return [...(task?.ad?.assets ?? [])]
    .sort((a, b) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0) || a.id - b.id)
    .map(({ id }) => id)
}

export function canDeleteItems({ editable, items = [] }: TaskDetail): boolean {
  return editable === true && items.length > 1
}

/** How many items go when this one is deleted. */
export function groupSize(items: readonly TaskItem[], { group }: TaskItem): number {
  return group ? items.filter((item) => item.group === group).length : 1
}

/** What can be deleted on its own: an item, or the first of a group for all of it. */
export function deletionChoices(items: readonly TaskItem[]): TaskItem[] {
  return items.filter(
    ({ group }, place) => !group || items.findIndex((item) => item.group === group) === place,
  )
}
