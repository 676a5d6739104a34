import { asRecord, asText, isId, isRecord } from '@/core/records'
import type { GalleryState } from '@/creation/gallery/galleryState'
import type { ChosenTimes } from '../form/timing'
import type { ByWork } from '../form/useTaskForm'
import type { Intent } from './entry'

/** The page's input, kept while the merchant makes a work elsewhere and over a reload. */
export interface TaskDraft extends ChosenTimes {
  selectedIds: readonly number[]
  name: string
  seconds: ByWork
  plays: ByWork
  /** Search and filter of the works to choose from. */
  keyword: string
  filter: GalleryState['wf']
  intent: Intent
  /** The task that takes the works, the gap that was chosen in it, and the state in which it was seen. */
  scheduleId?: number
  position?: number
  planToken?: string
}

/** Null unless the record says all that the form needs. */
export function readTaskDraft(value: unknown): TaskDraft | null {
  if (!isRecord(value)) return null
  const { selectedIds, name, startMode, endMode, startAt, endAt, keyword, filter, intent } = value
  const { scheduleId, position, planToken } = value
  if (!Array.isArray(selectedIds) || typeof name !== 'string') return null
  if (startMode !== 'now' && startMode !== 'scheduled') return null
  if (endMode !== 'continuous' && endMode !== 'specified') return null
  if (typeof startAt !== 'string' || typeof endAt !== 'string') return null
  return {
    selectedIds: selectedIds.filter(isId),
    name,
    startMode,
    endMode,
    startAt,
    endAt,
    seconds: readNumbers(value.seconds),
    plays: readNumbers(value.plays),
    keyword: asText(keyword),
    filter: filter === 'image' || filter === 'video' ? filter : 'all',
    intent: intent === 'existing' ? 'existing' : 'new',
    ...(isId(scheduleId) && {
      scheduleId,
      ...(Number.isInteger(position) && { position: Number(position) }),
      ...(typeof planToken === 'string' && { planToken }),
    }),
  }
}

/** An emptied field is no number; the form fills it again. */
function readNumbers(value: unknown): ByWork {
  const entries = Object.entries(asRecord(value))
  return Object.fromEntries(
    entries.filter((entry): entry is [string, number] => typeof entry[1] === 'number'),
  )
}
