/*
 * Checks when a phone has to ask for the legal consent, and that an acceptance holds even without
 * storage. The module under test reads the storage while it loads, so each case sets up
 * localStorage first and imports afterwards.
 */
import { beforeEach, expect, it, test, vi } from 'vitest'
import { LEGAL_CONSENT_VERSION } from '@/core/legalDocs'

const KEY = 'tarvo-legal-consent-v1'
const accepted = {
  version: LEGAL_CONSENT_VERSION,
  choice: 'accepted',
  acceptedAt: '2026-12-01T08:00:00.000Z',
}

// Without this the second import would return the module already loaded, with the flag worked out
// from an earlier case.
beforeEach(() => vi.resetModules())

test.each([
  ['nothing', true, ''],
  ['broken text', true, '{"version":'],
  ['an earlier version', true, JSON.stringify({ ...accepted, version: 'HK-1.1' })],
  ['another choice', true, JSON.stringify({ ...accepted, choice: 'declined' })],
  ['the current version', false, JSON.stringify(accepted)],
])('a phone that keeps %s is asked: %s', async (_, isAsked, stored) => {
  localStorage.setItem(KEY, stored)
  const { legalConsentNeeded } = await import('./legalConsent')
  expect(legalConsentNeeded.value).toBe(isAsked)
})

it('counts an acceptance for this visit when the phone refuses to keep it', async () => {
  // From here on the acceptance and the report mark can only be kept in memory.
  vi.stubGlobal('localStorage', undefined)
  const consent = await import('./legalConsent')
  expect(consent.legalConsentNeeded.value).toBe(true)
  consent.acceptLegalConsent(new Date(accepted.acceptedAt))
  expect(consent.legalConsentNeeded.value).toBe(false)
  expect(consent.readLegalConsent()).toEqual(accepted)
  consent.markLegalConsentReported(1, accepted.version)
  expect(consent.reportedLegalConsentVersion(1)).toBe(accepted.version)
})
