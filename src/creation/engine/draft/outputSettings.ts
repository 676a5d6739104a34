import { plainCopy } from '@/core/records'
import { stableStringify } from '@/core/stableStringify'
import type { CreationDraft } from './creationDraft'

const OUTPUT_SETTING_KEYS = [
  'outputType',
  'ratio',
  'videoResolution',
  'videoDuration',
  'generateAudio',
  'outputCount',
  'market',
  'language',
  'safeInset',
  'currency',
  'name',
  'imageModel',
  'refVideos',
  'refAudios',
  'referenceDurations',
] as const satisfies (keyof CreationDraft)[]

type OutputSettings = Partial<Pick<CreationDraft, (typeof OUTPUT_SETTING_KEYS)[number]>>

/** The output settings that the first draft has other than the second; null when there are none. */
export function settingsDiff(draft: CreationDraft, other: CreationDraft): OutputSettings | null {
  const changed = OUTPUT_SETTING_KEYS.filter(
    (key) => draft[key] !== undefined && stableStringify(draft[key]) !== stableStringify(other[key] ?? null),
  )
  if (changed.length === 0) return null
  return plainCopy(Object.fromEntries(changed.map((key) => [key, draft[key]])))
}
