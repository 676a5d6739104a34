/*
 * Posts the legal and the AI consents and fetches the AI one, each as a silent request.
 */
import { apiClient } from '@/core/http/client'

interface ConsentPlace {
  locale: string
  platform: 'app' | 'web'
}

export interface LegalConsentRecord extends ConsentPlace {
  version: string
  acceptedAt: string
}

export function recordLegalConsent(record: LegalConsentRecord) {
  return apiClient.post('/legal/consents', record, { silent: true })
}

/**
 * The choices are checked again by hand in readDecision, so one added here alone would still be
 * read there as no decision.
 */
export interface AIConsentRecord extends ConsentPlace {
  version: string
  choice: 'accepted' | 'declined' | 'revoked'
  decidedAt: string
}

/** The answer is an AI-consent status; the gate that asks reads it. */
export function getAIConsent() {
  return apiClient.get('/legal/ai-consent', { silent: true, timeout: 10_000 })
}

export function recordAIConsent(record: AIConsentRecord) {
  return apiClient.post('/legal/ai-consent', record, { silent: true })
}
