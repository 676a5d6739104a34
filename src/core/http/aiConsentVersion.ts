/** The AI-processing notice that a merchant agrees to; the service compares it. */
export const AI_CONSENT_VERSION = '2026-11-11.1'
