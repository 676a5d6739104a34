import { trimmed } from '@/core/text/trimmed'
import type { ItemEdit } from '@/playback/api'
import { taskItemTitle, type TaskItem } from '@/playback/delivery/taskItem'

export const QUICK_SECONDS = [5, 10, 15, 30]
const MOST_SECONDS = 600
const MOST_PLAYS = 20
export const LONGEST_NAME = 100

/** A number is NaN while its input is empty. */
export interface ItemFields {
  name: string
  /** How long a picture stays. */
  seconds: number
  /** How often a film plays. */
  plays: number
}

export function fieldsOfItem(item: TaskItem): ItemFields {
  return {
    name: taskItemTitle(item),
    seconds: (item.type !== 'video' && item.duration) || 10,
    plays: item.plays ?? 1,
  }
}

/** When somebody else has changed the item meanwhile, what was typed stays. */
export function keepTyped(typed: ItemFields, before: TaskItem, now: TaskItem): ItemFields {
  const was = fieldsOfItem(before)
  const is = fieldsOfItem(now)
  return {
    name: typed.name === was.name ? is.name : typed.name,
    seconds: typed.seconds === was.seconds ? is.seconds : typed.seconds,
    plays: typed.plays === was.plays ? is.plays : typed.plays,
  }
}

const isWithin = (value: number, most: number) => Number.isInteger(value) && value >= 1 && value <= most

/** What is wrong with what was typed; only the number that is shown counts. */
export function itemProblem({ type }: TaskItem, fields: ItemFields): 'td.errInput' | 'td.errPlays' | null {
  const name = trimmed(fields.name)
  const isFilm = type === 'video'
  if (!name || name.length > LONGEST_NAME) return 'td.errInput'
  if (!isFilm && !isWithin(fields.seconds, MOST_SECONDS)) return 'td.errInput'
  return isFilm && !isWithin(fields.plays, MOST_PLAYS) ? 'td.errPlays' : null
}

export function itemEdit(
  { type, assetIds }: TaskItem,
  { name, seconds, plays }: ItemFields,
  expectAssetIds: readonly number[],
): ItemEdit {
  return {
    expectAssetIds,
    assetIds,
    title: trimmed(name),
    ...(type === 'video' ? { videoPlays: plays } : { imageSeconds: seconds }),
  }
}

/** Whether the item already is as the edit wants it. */
export function isEdited({ assetIds, title, plays = 1, duration }: TaskItem, edit: ItemEdit): boolean {
  const isMeant = assetIds.some((id) => edit.assetIds.includes(id))
  const rule = 'videoPlays' in edit ? plays === edit.videoPlays : duration === edit.imageSeconds
  return isMeant && title === edit.title && rule
}
