import type { LocationQuery } from 'vue-router'
import { asText, isId } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { TASK_NAME_MAX } from '../form/useTaskForm'

/** A task of its own, or works for one that the display has. */
export type Intent = 'new' | 'existing'

/** What the page was opened with. */
export interface TaskEntry {
  /** Each once, in playing order. */
  adIds: readonly number[]
  /** One more work, the last one. */
  adId: number
  intent: Intent
  /** The first task that takes works is the one. */
  choosesTask: boolean
  /** The task that takes the works; 0 while none is chosen. */
  scheduleId: number
  name: string
  /** Begins with the choice of works. */
  picks: boolean
  /** The kept input of an earlier visit. */
  flow: string
  /** It brings nothing along, so that the merchant may go on with what they left unfinished. */
  isPlain: boolean
}

export function readEntry(query: LocationQuery, defaultName: string): TaskEntry {
  const { adIds, adId, intent, scheduleId, name, pick, flow } = query
  return {
    isPlain: !(adIds || adId || scheduleId || name || flow),
    adIds: [...new Set(asText(adIds).split(',').map(readId))].filter(isId),
    adId: readId(asText(adId)),
    intent: intent === 'existing' || intent === 'auto' ? 'existing' : 'new',
    choosesTask: intent === 'auto',
    scheduleId: readId(asText(scheduleId)),
    name: cutText(trimmed(asText(name)), TASK_NAME_MAX).trim() || defaultName,
    picks: pick === '1',
    flow: asText(flow),
  }
}

function readId(value: string): number {
  const id = Number(value)
  return isId(id) ? id : 0
}

/** The works to begin with: those of the kept input, else of the address, and the one that was made meanwhile. */
export function firstWorkIds(
  entry: Pick<TaskEntry, 'adIds' | 'adId'>,
  kept: { selectedIds?: readonly number[]; resultId?: number } = {},
): number[] {
  const ids = [...(kept.selectedIds ?? entry.adIds), kept.resultId ?? entry.adId]
  return [...new Set(ids)].filter(isId)
}
