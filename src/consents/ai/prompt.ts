import { shallowRef } from 'vue'
import { showToast } from 'vant'
import { t } from '@/core/messages/catalog'
import { declineAIConsent, keepSessionChoice, recordAIConsentChoice, signedInId } from './consent'
import { showAIConsentUpdateDialog } from './updateDialog'

interface Prompt {
  userId: number
  /** The service keeps no consents: the choice stays in the app. */
  local: boolean
  answer: Promise<boolean>
  resolve: (agreed: boolean) => void
}

export interface AIConsentPromptState {
  /** "off" for a merchant who has said no before. */
  mode: 'first' | 'off'
  busy: boolean
  error: boolean
}

let prompt: Prompt | null = null

/** What the consent sheet shows; null while nothing is asked. */
export const aiConsentPromptState = shallowRef<AIConsentPromptState | null>(null)

/** Asks once for everybody who waits. True when the merchant agreed. */
export function promptAIConsent(
  mode: AIConsentPromptState['mode'],
  userId: number,
  local: boolean,
): Promise<boolean> {
  if (prompt) return prompt.answer
  let resolve: Prompt['resolve'] = () => {}
  const answer = new Promise<boolean>((done) => (resolve = done))
  prompt = { userId, local, answer, resolve }
  aiConsentPromptState.value = { mode, busy: false, error: false }
  return answer
}

function settle(agreed: boolean): void {
  const answered = prompt
  prompt = null
  aiConsentPromptState.value = null
  answered?.resolve(agreed)
}

/** The open prompt while it can be answered. A change of user meanwhile answers it. */
function answerablePrompt(): Prompt | null {
  if (!prompt || aiConsentPromptState.value?.busy) return null
  if (prompt.userId === signedInId()) return prompt
  settle(false)
  return null
}

export async function acceptAIConsentPrompt(): Promise<void> {
  const asked = answerablePrompt()
  const state = aiConsentPromptState.value
  if (!asked || !state) return
  if (asked.local) {
    keepSessionChoice(asked.userId, 'accepted')
    return settle(true)
  }
  aiConsentPromptState.value = { ...state, busy: true, error: false }
  const outcome = await recordAIConsentChoice('accepted')
  if (prompt !== asked) return
  if (outcome === 'failed') {
    aiConsentPromptState.value = { ...state, busy: false, error: true }
    return
  }
  settle(outcome !== 'outdated')
  if (outcome === 'outdated') void showAIConsentUpdateDialog()
}

export function declineAIConsentPrompt(): void {
  const asked = answerablePrompt()
  if (!asked) return
  if (asked.local) keepSessionChoice(asked.userId, 'declined')
  else declineAIConsent()
  settle(false)
  showToast(t('aiConsent.declinedToast'))
}

/** Counts as a refusal this time only. With `force` also while a choice is being saved. */
export function closeAIConsentPrompt(force = false): void {
  if (force || !aiConsentPromptState.value?.busy) settle(false)
}
