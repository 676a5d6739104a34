import type { Hono } from 'hono'
import type { AIConsentStatus } from '@/consents/ai/status'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { Fields, readBody } from '../core/body'
import { mine } from '../core/owner'
import { isoTime } from '../core/time'
import { now } from '../core/world'

function readTime(body: Fields, field: string): string {
  const time = Date.parse(body.text(field, { max: 40 }))
  return Number.isNaN(time) ? refuse(400, 'invalidRequest', { field }) : isoTime(time)
}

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

export function consentRoutes(api: Hono<ServiceEnv>): void {
  api.post('/legal/consents', async (c) => {
    const body = await readBody(c)
    const consent = {
      accountId: c.get('account').id,
      version: body.text('version', { min: 1, max: 60 }),
      acceptedAt: readTime(body, 'acceptedAt'),
    }
    const { state } = c.get('world')
    const isKnown = mine(c, state.legalConsents).some(({ version }) => version === consent.version)
    if (!isKnown) state.legalConsents.push(consent)
    return done(c)
  })

  api.get('/legal/ai-consent', (c) => done(c, aiConsentOf(c)))

  api.post('/legal/ai-consent', async (c) => {
    const world = c.get('world')
    const { id } = c.get('account')
    const body = await readBody(c)
    const choice = body.choice('choice', ['accepted', 'declined', 'revoked'] as const)
    const version = body.text('version', { min: 1, max: 60 })
    const required = world.features.aiConsentVersion
    if (version !== required)
      refuse(400, 'aiConsentOutdated', { reason: 'ai_consent_outdated', version: required })
    const decision = {
      version,
      choice,
      decidedAt: readTime(body, 'decidedAt'),
      recordedAt: isoTime(now(world)),
    }
    const others = world.state.aiConsents.filter(({ accountId }) => accountId !== id)
    world.state.aiConsents = [{ accountId: id, ...decision }, ...others]
    return done(c, aiConsentOf(c))
  })
}
