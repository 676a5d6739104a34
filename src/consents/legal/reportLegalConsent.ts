import { currentLocale } from '@/core/messages/catalog'
import { isNativePlatform } from '@/core/platform/platform'
import { useUserStore } from '@/core/stores/user'
import { recordLegalConsent } from '../api'
import { markLegalConsentReported, readLegalConsent, reportedLegalConsentVersion } from './legalConsent'

const underWay = new Set<string>()

/** Tells the service once for each user and version. What it did not hear is told again on the next visit. */
export async function reportLegalConsent(): Promise<void> {
  const consent = readLegalConsent()
  const { token, userInfo } = useUserStore()
  if (!consent || !token || !userInfo?.id) return
  const { version, acceptedAt } = consent
  const userId = userInfo.id
  const report = `${userId} ${version}`
  if (reportedLegalConsentVersion(userId) === version || underWay.has(report)) return

  underWay.add(report)
  try {
    await recordLegalConsent({
      version,
      acceptedAt,
      locale: currentLocale(),
      platform: isNativePlatform() ? 'app' : 'web',
    })
    markLegalConsentReported(userId, version)
  } catch {
    // The merchant goes on all the same.
  } finally {
    underWay.delete(report)
  }
}
