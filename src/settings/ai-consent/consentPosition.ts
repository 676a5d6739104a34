import type { AIConsentSnapshot } from '@/consents/ai/consent'
import type { AIConsentState } from '@/consents/ai/status'
import { formatDate } from '@/core/format/time'
import { t } from '@/core/messages/catalog'

export type ShownConsent = AIConsentState | 'loading' | 'failed'

interface Position {
  state: ShownConsent
  /** The day of the merchant's choice, or the empty text. */
  date: string
}

/** Where the merchant stands. A service that keeps no consents leaves what they chose since the app was opened. */
export function consentPosition(
  load: 'loading' | 'ready' | 'failed',
  { status, unsupported, session }: AIConsentSnapshot,
): Position {
  if (load !== 'ready') return { state: load, date: '' }
  if (unsupported) return { state: session?.choice ?? 'none', date: formatDate(session?.at) }
  const { decidedAt, recordedAt } = status?.decision ?? {}
  return { state: status?.state ?? 'failed', date: formatDate(decidedAt || recordedAt) }
}

/** For the row. */
export function consentLabel({ state, date }: Position): string {
  const words = t(`aiConsent.settings.state.${state}`)
  const isDecided = state === 'accepted' || state === 'declined' || state === 'revoked'
  return isDecided && date ? t('aiConsent.settings.stateWithDate', { state: words, date }) : words
}

/** For the sheet. */
export function consentText({ state, date }: Position): string {
  switch (state) {
    case 'accepted':
      return date ? t('aiConsent.settings.acceptedAt', { date }) : t('aiConsent.settings.state.accepted')
    case 'declined':
    case 'revoked':
      return date ? t(`aiConsent.settings.${state}At`, { date }) : t('aiConsent.offNote')
    case 'outdated':
    case 'none':
      return t(`aiConsent.settings.${state}`)
    case 'loading':
    case 'failed':
      return t(`aiConsent.settings.state.${state}`)
  }
}
