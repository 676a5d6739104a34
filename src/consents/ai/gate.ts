import { showToast } from 'vant'
import { AI_CONSENT_VERSION } from '@/core/http/aiConsentVersion'
import { ApiError, type ApiEnvelope } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { isRecord } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { getAIConsentSnapshot, keepRefusal, loadAIConsentStatus, signedInId } from './consent'
import { aiConsentPromptState, promptAIConsent } from './prompt'
import { readAIConsentState, type AIConsentState } from './status'
import { isAIConsentUpdateDialogOpen, showAIConsentUpdateDialog } from './updateDialog'

const hasSaidNo = (state: AIConsentState) => state === 'declined' || state === 'revoked'

/**
 * Whether AI may process the merchant's material. An "action" is something they asked for and may ask them again;
 * an "assist" runs by itself and leaves those alone who have said no. What cannot be learnt is left to the service.
 */
export async function ensureAIConsent(kind: 'action' | 'assist' = 'action'): Promise<boolean> {
  if (!useUserStore().token) return true
  const userId = signedInId()
  const lookup = await loadAIConsentStatus()
  if (lookup.kind === 'unknown' || userId !== signedInId()) return true

  if (lookup.kind === 'unsupported') {
    const choice = getAIConsentSnapshot().session?.choice
    if (choice === 'accepted') return true
    if (choice && kind === 'assist') return false
    return promptAIConsent(choice ? 'off' : 'first', userId, true)
  }

  const { state, version } = lookup.status
  if (state === 'accepted') return true
  if (hasSaidNo(state) && kind === 'assist') return false
  if (version !== AI_CONSENT_VERSION) {
    await showAIConsentUpdateDialog()
    return false
  }
  return promptAIConsent(hasSaidNo(state) ? 'off' : 'first', userId, false)
}

/** Whoever signed in while the question stood was not asked: the request is neither theirs nor sent. */
export async function requireAIConsent(kind: 'action' | 'assist', isSameUser: () => boolean): Promise<void> {
  if ((await ensureAIConsent(kind)) && isSameUser()) return
  throw new ApiError(t('aiConsent.required'), {
    code: 403,
    data: { reason: 'ai_consent_required', local: true },
  })
}

/** The service refused a request for want of consent. The merchant is asked, and repeats the request by hand. */
export async function handleAIConsentRequired({ data }: ApiEnvelope): Promise<void> {
  if (!useUserStore().token) return
  const details = isRecord(data) ? data : {}
  const state = readAIConsentState(details.state) ?? 'none'
  if (state === 'accepted') return
  const version =
    typeof details.version === 'string' && details.version ? details.version : AI_CONSENT_VERSION
  keepRefusal(state, version)

  if (aiConsentPromptState.value || isAIConsentUpdateDialogOpen()) return
  if (version !== AI_CONSENT_VERSION) return showAIConsentUpdateDialog()
  if (await promptAIConsent(hasSaidNo(state) ? 'off' : 'first', signedInId(), false)) {
    showToast(t('aiConsent.retryToast'))
  }
}
