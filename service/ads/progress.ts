import type { GenerationTask } from '@/generation/api'
import { isoTime, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import type { Generation } from './records'

const FAILS_AFTER = 6 * SECOND
const DONE_AFTER = 10 * SECOND
const PROGRESS = [
  { from: DONE_AFTER, status: 'done', stage: '' },
  { from: 8 * SECOND, status: 'processing', stage: 'saving' },
  { from: 2 * SECOND, status: 'processing', stage: 'generating' },
  { from: 0, status: 'pending', stage: 'queued' },
] as const

export function generationOf(world: World, generation: Generation): GenerationTask {
  const { id, failure, images, videos } = generation
  const startedAt = generation.isEndless ? now(world) - 4 * SECOND : generation.startedAt
  const age = now(world) - startedAt
  const step = PROGRESS.find(({ from }) => age >= from) ?? PROGRESS[3]
  const hasFailed = failure !== '' && age >= FAILS_AFTER
  const status = hasFailed ? 'failed' : step.status
  return {
    id,
    taskId: id,
    status,
    stage: hasFailed ? '' : step.stage,
    errorMsg: hasFailed ? failure : '',
    createdAt: isoTime(startedAt),
    resultData: status === 'done' ? { imageUrls: images, videoUrls: videos.map(({ url }) => url) } : null,
  }
}

/** When it came to its end, and how; null while it runs. */
export function generationEnd(
  world: World,
  generation: Generation,
): { at: number; hasFailed: boolean } | null {
  const { status } = generationOf(world, generation)
  if (status !== 'done' && status !== 'failed') return null
  const hasFailed = status === 'failed'
  return { at: generation.startedAt + (hasFailed ? FAILS_AFTER : DONE_AFTER), hasFailed }
}

/** The newest first. */
export function generationsOf(world: World, adId: number): Generation[] {
  return world.state.generations.filter((generation) => generation.adId === adId)
}
