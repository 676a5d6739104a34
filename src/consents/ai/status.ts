/*
 * Turns an untyped answer about AI consent into a checked status. The answer must be a record with
 * a non-empty version and a known state, or the result is null. The decision inside is read
 * separately, so one that does not read becomes null while the status itself stands. STATES feeds
 * both the type and the runtime check, which keeps the two in step.
 */
import type { AIConsentRecord } from '@/consents/api'
import { asText, isRecord } from '@/core/records'

export type AIConsentChoice = AIConsentRecord['choice']

export interface AIConsentDecision {
  version: string
  choice: AIConsentChoice
  decidedAt: string
  recordedAt: string
}

const STATES = ['none', 'accepted', 'outdated', 'declined', 'revoked'] as const
export type AIConsentState = (typeof STATES)[number]

/** A merchant's position towards AI processing, as the service keeps it. */
export interface AIConsentStatus {
  /** The notice that the service requires now. */
  version: string
  state: AIConsentState
  decision: AIConsentDecision | null
}

export function readAIConsentState(value: unknown): AIConsentState | null {
  return STATES.find((state) => state === value) ?? null
}

function readDecision(value: unknown): AIConsentDecision | null {
  if (!isRecord(value) || typeof value.version !== 'string') return null
  const { version, choice } = value
  // A decision holds a choice, not a state: "none" or "outdated" here gives null.
  if (choice !== 'accepted' && choice !== 'declined' && choice !== 'revoked') return null
  return { version, choice, decidedAt: asText(value.decidedAt), recordedAt: asText(value.recordedAt) }
}

export function readAIConsentStatus(value: unknown): AIConsentStatus | null {
  if (!isRecord(value) || typeof value.version !== 'string' || !value.version) return null
  const state = readAIConsentState(value.state)
  return state && { version: value.version, state, decision: readDecision(value.decision) }
}
