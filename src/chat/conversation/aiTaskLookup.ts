import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import type { MediaItem } from '@/core/media/mediaItem'
import { asNumber, asText, isRecord, readEach } from '@/core/records'
import { readGenerationTask, type GenerationTask } from '@/generation/api'
import { readMedium } from './taskCard'

/** What became of a generation, by the id that it was ordered with. */
export interface AiTaskLookup {
  /** Null when the service knows of no such order. */
  task: GenerationTask | null
  adId: number
  adName: string
  media: MediaItem[]
}

function readLookup(value: unknown): AiTaskLookup | null {
  if (!isRecord(value)) return null
  return {
    task: readGenerationTask(value.task),
    adId: asNumber(value.adId),
    adName: asText(value.adName),
    media: readEach(value.media, readMedium),
  }
}

export function lookupAiTask(requestId: string) {
  const options = { silent: true, params: { requestId } }
  return readAnswer(apiClient.get('/ai-tasks/lookup', options), readLookup)
}
