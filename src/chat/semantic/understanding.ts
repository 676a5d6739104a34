import { apiClient } from '@/core/http/client'
import { isHttpNotFound } from '@/core/http/errors'
import { readAnswer } from '@/core/http/readAnswer'
import { asNumber, asText, isRecord, readEach } from '@/core/records'
import {
  DIALOGUE_STEPS,
  type DialogueAdvice,
  type DialogueStep,
} from '@/creation/engine/dialogue/dialogueState'
import { isCreationScene } from '@/creation/engine/draft/draftOptions'
import type { SemanticRequest } from './semanticRequest'

/** Whether the service understands free text just now. */
export interface SemanticStatus {
  enabled: boolean
  available: boolean
  /** Which form of the request it takes; from 4 on it gives advice, too. */
  contract: number
}

function readStatus(value: unknown): SemanticStatus | null {
  if (!isRecord(value)) return null
  const { enabled, available, contract } = value
  if (typeof enabled !== 'boolean' || typeof available !== 'boolean') return null
  return { enabled, available, contract: asNumber(contract) }
}

/** Null when nobody can say. */
export async function getSemanticStatus(signal: AbortSignal): Promise<SemanticStatus | null> {
  try {
    const call = apiClient.get('/creator/semantic/status', { silent: true, timeout: 4000, signal })
    return (await readAnswer(call, readStatus)).data
  } catch (error) {
    return isHttpNotFound(error) ? { enabled: false, available: false, contract: 0 } : null
  }
}

/** What the service makes of a text. Patch and ideas are as it sent them. */
export interface SemanticAnswer {
  status: string
  reason: string
  intent: string
  patch: unknown
  suggestions: unknown
  styleSuggestions: unknown
  clarifyField: DialogueStep | 'general'
}

function readUnderstanding(value: unknown): SemanticAnswer | null {
  if (!isRecord(value)) return null
  const { status, reason, intent, patch, suggestions, styleSuggestions, clarifyField } = value
  return {
    status: asText(status),
    reason: asText(reason),
    intent: asText(intent),
    patch,
    suggestions,
    styleSuggestions,
    clarifyField: DIALOGUE_STEPS.find((step) => step === clarifyField) ?? 'general',
  }
}

export const UNDERSTANDING_TIME = 12_000

export async function understandMessage(body: SemanticRequest, signal: AbortSignal): Promise<SemanticAnswer> {
  const options = { silent: true, timeout: UNDERSTANDING_TIME, aiProcessing: 'assist', signal } as const
  const call = apiClient.post('/creator/semantic/understand', body, options)
  return (await readAnswer(call, readUnderstanding)).data
}

const MAX_IDEAS = 4

/** The text without blanks around it; null when it is empty, too long or no text. */
function usable(value: unknown, limit: number): string | null {
  const text = asText(value).trim()
  return text && text.length <= limit && !text.includes('\0') ? text : null
}

const isFirst = <T>(key: (entry: T) => string) => {
  const seen = new Set<string>()
  return (entry: T) => !seen.has(key(entry)) && Boolean(seen.add(key(entry)))
}

/** The ideas that answer the open question. */
export function filterSemanticSuggestions(
  step: DialogueStep,
  { suggestions, styleSuggestions }: Pick<SemanticAnswer, 'suggestions' | 'styleSuggestions'>,
): Pick<DialogueAdvice, 'suggestions' | 'styles'> {
  function readIdea(entry: unknown): DialogueAdvice['suggestions'][number] | null {
    if (!isRecord(entry) || entry.field !== step || (step !== 'scene' && step !== 'theme')) return null
    const [value, label] = [usable(entry.value, 120), usable(entry.label, 120)]
    if (!value || (step === 'scene' && !isCreationScene(value))) return null
    return { field: step, value, ...(step === 'theme' && label && { label }) }
  }
  const styles = step === 'style' ? readEach(styleSuggestions, (style) => usable(style, 100)) : []
  return {
    suggestions: readEach(suggestions, readIdea)
      .filter(isFirst(({ value }) => value))
      .slice(0, MAX_IDEAS),
    styles: styles.filter(isFirst((style) => style)).slice(0, MAX_IDEAS),
  }
}
