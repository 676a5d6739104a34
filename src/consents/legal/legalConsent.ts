/*
 * Keeps on the phone the accepted legal consent and, in a second record, the version reported for
 * each user. An acceptance counts only while its version equals LEGAL_CONSENT_VERSION, so raising
 * that constant makes the app ask again. The report marks are compared by version too, so a new
 * acceptance is also reported anew.
 */
import { ref } from 'vue'
import { LEGAL_CONSENT_VERSION } from '@/core/legalDocs'
import { isRecord } from '@/core/records'
import { storedRecord } from '@/core/storage/storedRecord'

/** Belongs to the phone, whoever signs in. */
export interface LegalConsent {
  version: string
  choice: 'accepted'
  acceptedAt: string
}

const consent = storedRecord<LegalConsent>({
  key: 'tarvo-legal-consent-v1',
  read(value) {
    if (!isRecord(value)) return null
    const { version, choice, acceptedAt } = value
    const isValid =
      version === LEGAL_CONSENT_VERSION && choice === 'accepted' && typeof acceptedAt === 'string'
    return isValid ? { version, choice, acceptedAt } : null
  },
})

/** The version that each user's acceptance was last reported for. */
const reports = storedRecord<Record<string, unknown>>({
  key: 'tarvo-legal-consent-reported-v1',
  read: (value) => (isRecord(value) ? value : null),
})

export function readLegalConsent(): LegalConsent | null {
  return consent.read()
}

/** True until the terms and the privacy policy have been accepted on this phone. */
export const legalConsentNeeded = ref(readLegalConsent() === null)

export function acceptLegalConsent(at = new Date()): LegalConsent {
  const accepted: LegalConsent = {
    version: LEGAL_CONSENT_VERSION,
    choice: 'accepted',
    acceptedAt: at.toISOString(),
  }
  consent.write(accepted)
  // The ref is worked out once at load and does not follow the storage, so it has to be changed
  // along with it.
  legalConsentNeeded.value = false
  return accepted
}

export function reportedLegalConsentVersion(userId: number): string | null {
  const version = reports.read()?.[userId]
  return typeof version === 'string' ? version : null
}

export function markLegalConsentReported(userId: number, version: string): void {
  // A write replaces the whole record, so the marks of the other users are copied in first.
  reports.write({ ...reports.read(), [userId]: version })
}
