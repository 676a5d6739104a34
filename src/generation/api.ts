import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { isRecordMissing, PRICE_CHANGE_REASONS } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { readAnswer, readAnswerIfAny } from '@/core/http/readAnswer'
import { readAsIs } from '@/core/records'

export const GEN_TASK_POLL_MS = 2000
/** A generation without an end counts as timed out after this. */
export const GEN_TASK_TIMEOUT_MS = 600_000
/** The service's own, and "timedOut", which only the app knows. */
export const GEN_TASK_STATUSES = ['pending', 'processing', 'done', 'failed', 'timedOut'] as const
export type GenTaskStatus = (typeof GEN_TASK_STATUSES)[number]

const STAGES = ['queued', 'generating', 'saving'] as const
export type GenStage = (typeof STAGES)[number] | ''

export function normalizeGenStage(value: unknown): GenStage {
  return STAGES.find((stage) => stage === value) ?? ''
}

/** One AI generation, as the service reports it. */
export interface GenerationTask {
  id: number
  /** The answer to a request may carry the id here. */
  taskId?: number
  status: Exclude<GenTaskStatus, 'timedOut'>
  stage?: string
  /** Technical: people read what `classifyAiError` makes of it. */
  errorMsg?: string
  createdAt?: string
  /** A record or the JSON text of one. */
  resultData?: unknown
}

export function readGenerationTask(value: unknown): GenerationTask | null {
  const task = readAsIs<GenerationTask>(value)
  return task && { ...task, id: task.taskId || task.id }
}

// The pages show a changed price themselves.
const generation = {
  quietReasons: PRICE_CHANGE_REASONS,
  quietIfUnclear: true,
  aiProcessing: true,
} as const

export function generateAd(id: number, request: object) {
  return readAnswer(apiClient.post(path`/ads/${id}/generate`, request, generation), readGenerationTask)
}

/** A text takes the place of the template's own prompt. */
export function generateAdFromTemplate(id: number, request: string | object = '') {
  const body = typeof request === 'string' ? { overridePrompt: request } : request
  const options = { ...generation, timeout: 180_000 }
  return readAnswer(apiClient.post(path`/ads/${id}/template-generate`, body, options), readGenerationTask)
}

export function getGenerationTask(taskId: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/ads/tasks/${taskId}`, options), readGenerationTask)
}

/** The work's current or last generation; null when there never was one. */
export function getActiveGeneration(adId: number, options?: ApiRequestOptions) {
  return readAnswerIfAny(apiClient.get(path`/ads/${adId}/active-generation`, options), readGenerationTask)
}

/** The same for whoever looks what became of an order: nothing is made of a work that is gone. */
export async function findGeneration(adId: number): Promise<GenerationTask | null> {
  try {
    return (await getActiveGeneration(adId, { silent: true })).data
  } catch (error) {
    if (isRecordMissing(error)) return null
    throw error
  }
}
