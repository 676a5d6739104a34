import { asRecord, asText, isId } from '@/core/records'
import type { GalleryState } from '@/creation/gallery/galleryState'
import { readKeptForm, type KeptForm } from '../form/keptForm'
import type { Intent } from './entry'

/** The page's input, kept while the merchant makes a work elsewhere and over a reload. */
export interface TaskDraft extends KeptForm {
  /** Search and filter of the works to choose from. */
  keyword: string
  filter: GalleryState['wf']
  intent: Intent
  /** The task that takes the works, the gap that was chosen in it, and the state in which it was seen. */
  scheduleId?: number
  position?: number
  planToken?: string
  /** It was discarded, or sent: only its own address leads to it. */
  isDone?: boolean
}

export function readTaskDraft(value: unknown): TaskDraft | null {
  const form = readKeptForm(value)
  if (!form) return null
  const { keyword, filter, intent, scheduleId, position, planToken, isDone } = asRecord(value)
  return {
    ...form,
    keyword: asText(keyword),
    filter: filter === 'image' || filter === 'video' ? filter : 'all',
    intent: intent === 'existing' ? 'existing' : 'new',
    isDone: isDone === true,
    ...(isId(scheduleId) && {
      scheduleId,
      ...(Number.isInteger(position) && { position: Number(position) }),
      ...(typeof planToken === 'string' && { planToken }),
    }),
  }
}
