import { stableStringify } from '@/core/stableStringify'
import type { CreationDraft } from '../draft/creationDraft'

type Field = keyof CreationDraft

const NOT_SENT: readonly Field[] = ['name', 'messages', 'dialogue', 'legacy']
const OF_IMAGES: readonly Field[] = ['outputCount']
const OF_VIDEOS: readonly Field[] = [
  'videoDuration',
  'generateAudio',
  'videoResolution',
  'refVideos',
  'refAudios',
  'referenceDurations',
]

/** Changes with whatever the merchant would have to confirm again, and only then. */
export function generationInputKey(draft: CreationDraft): string {
  const unused = [...NOT_SENT, ...(draft.outputType === 'video' ? OF_IMAGES : OF_VIDEOS)]
  const input = Object.entries(draft).filter(([field]) => !unused.includes(field as Field))
  const { priceText, referenceLink, referenceNotes } = draft.dialogue ?? {}
  // Whoever picks the same dish again gets another key for it.
  const items = draft.items.map(({ key: _, ...item }) => item)
  return stableStringify({ ...Object.fromEntries(input), items, priceText, referenceLink, referenceNotes })
}
