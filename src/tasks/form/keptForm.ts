import { asRecord, isId, isRecord } from '@/core/records'
import type { ChosenTimes } from './timing'
import type { ByWork } from './useTaskForm'

/** What a merchant has entered for a task, as it outlives a reload. */
export interface KeptForm extends ChosenTimes {
  name: string
  /** The works, in playing order. */
  selectedIds: readonly number[]
  seconds: ByWork
  plays: ByWork
}

/** Null unless the record says all that the form needs. */
export function readKeptForm(value: unknown): KeptForm | null {
  if (!isRecord(value)) return null
  const { selectedIds, name, startMode, endMode, startAt, endAt } = value
  if (!Array.isArray(selectedIds) || typeof name !== 'string') return null
  if (startMode !== 'now' && startMode !== 'scheduled') return null
  if (endMode !== 'continuous' && endMode !== 'specified') return null
  if (typeof startAt !== 'string' || typeof endAt !== 'string') return null
  return {
    name,
    startMode,
    endMode,
    startAt,
    endAt,
    selectedIds: selectedIds.filter(isId),
    seconds: readNumbers(value.seconds),
    plays: readNumbers(value.plays),
  }
}

/** An emptied field is no number; the form fills it again. */
function readNumbers(value: unknown): ByWork {
  const entries = Object.entries(asRecord(value))
  return Object.fromEntries(
    entries.filter((entry): entry is [string, number] => typeof entry[1] === 'number'),
  )
}
