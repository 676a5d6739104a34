import { readCharacter, type Character } from '@/core/api/characters'
import { asText, fromJson, isId, isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import type { GenerationTask } from '@/generation/api'

/** A character that is being generated. It becomes the merchant's own once its picture is saved. */
export interface CharacterJob {
  taskId: number
  adId: number
  /** Milliseconds. */
  startedAt: number
  name: string
  style: string
  prompt: string
  photos: string[]
  /** The library's character that served as reference. */
  official: Character | null
  /** When a window last set out to save its picture, in milliseconds. */
  savingSince?: number
}

function readJob(value: unknown): CharacterJob | null {
  if (!isRecord(value)) return null
  const { taskId, adId, startedAt, photos, official } = value
  if (!isId(taskId) || !isId(adId) || typeof startedAt !== 'number') return null
  return {
    taskId,
    adId,
    startedAt,
    name: asText(value.name),
    style: asText(value.style),
    prompt: asText(value.prompt),
    photos: Array.isArray(photos) ? photos.filter((photo) => typeof photo === 'string') : [],
    official: readCharacter(official),
    savingSince: Number(value.savingSince) || undefined,
  }
}

const recordOf = (userId: number) =>
  storedRecord({ key: userKey('tarvo-character-job-v1', userId), read: readJob })

export function readCharacterJob(userId: number | undefined): CharacterJob | null {
  return userId ? recordOf(userId).read() : null
}

export function saveCharacterJob(userId: number | undefined, job: CharacterJob): void {
  if (userId) recordOf(userId).write(job)
}

/** With a task id only while that task is still the one that is kept. */
export function clearCharacterJob(userId: number | undefined, taskId?: number): void {
  if (!userId) return
  if (taskId === undefined || readCharacterJob(userId)?.taskId === taskId) recordOf(userId).remove()
}

type Subject = Pick<CharacterJob, 'prompt' | 'style' | 'photos' | 'official'>

/** Whether two jobs ask for the same character. */
export function sameCharacterJob(a: Subject, b: Subject): boolean {
  const fingerprint = ({ prompt, style, photos, official }: Subject) =>
    JSON.stringify([prompt.trim(), style, official && `${official.source}:${official.id}`, photos])
  return fingerprint(a) === fingerprint(b)
}

export function generationResultImage({ resultData }: Pick<GenerationTask, 'resultData'>): string {
  const result = fromJson(resultData)
  const images = isRecord(result) ? result.imageUrls : null
  return Array.isArray(images) ? asText(images[0]) : ''
}
