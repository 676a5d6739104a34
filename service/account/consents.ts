import type { Hono } from 'hono'
import type { AIConsentRecord, LegalConsentRecord } from '@/consents/api'
import type { AIConsentStatus } from '@/consents/ai/status'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { language, moment, oneOf, record, trimmed } from '../core/checks'
import { mine } from '../core/owner'
import { isoTime } from '../core/time'
import { now } from '../core/world'

const decided = { version: trimmed(60), locale: language, platform: oneOf('app', 'web') }
const legalConsent = record({ ...decided, acceptedAt: moment })
const aiConsent = record({
  ...decided,
  choice: oneOf('accepted', 'declined', 'revoked'),
  decidedAt: moment,
})

export function aiConsentOf(c: Call): AIConsentStatus {
  const { features, state } = c.get('world')
  const version = features.aiConsentVersion
  const [decision = null] = mine(c, state.aiConsents)
  const isOutdated = decision?.choice === 'accepted' && decision.version !== version
  return {
    version,
    state: isOutdated ? 'outdated' : (decision?.choice ?? 'none'),
    decision: decision && {
      version: decision.version,
      choice: decision.choice,
      decidedAt: decision.decidedAt,
      recordedAt: decision.recordedAt,
    },
  }
}

/** What the AI is to do waits for the merchant's consent. */
export function refuseWithoutConsent(c: Call, isProvoked = false): void {
  if (!c.req.query('aiConsent')) refuse(400, 'invalidRequest', { field: 'aiConsent' })
  const consent = aiConsentOf(c)
  if (consent.state !== 'accepted' || isProvoked) {
    refuse(403, 'aiConsentRequired', { reason: 'ai_consent_required', ...consent })
  }
}

export function consentRoutes(api: Hono<ServiceEnv>): void {
  api.post('/legal/consents', async (c) => {
    const { version, acceptedAt } = (await readBody(c)).as<LegalConsentRecord>(legalConsent)
    const { state } = c.get('world')
    const isKnown = mine(c, state.legalConsents).some((consent) => consent.version === version)
    if (!isKnown) state.legalConsents.push({ accountId: c.get('account').id, version, acceptedAt })
    return done(c)
  })

  api.get('/legal/ai-consent', (c) => done(c, aiConsentOf(c)))

  api.post('/legal/ai-consent', async (c) => {
    const world = c.get('world')
    const { id } = c.get('account')
    const { choice, version, decidedAt } = (await readBody(c)).as<AIConsentRecord>(aiConsent)
    const required = world.features.aiConsentVersion
    if (version !== required)
      refuse(400, 'aiConsentOutdated', { reason: 'ai_consent_outdated', version: required })
    const decision = { version, choice, decidedAt, recordedAt: isoTime(now(world)) }
    const others = world.state.aiConsents.filter(({ accountId }) => accountId !== id)
    world.state.aiConsents = [{ accountId: id, ...decision }, ...others]
    return done(c, aiConsentOf(c))
  })
}
