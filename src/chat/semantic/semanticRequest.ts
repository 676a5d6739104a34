import { SUPPORTED_CURRENCIES } from '@/core/format/money'
import { isId } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import {
  createDialogueState,
  type DialogueAdvice,
  type DialogueStep,
} from '@/creation/engine/dialogue/dialogueState'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'

/** The open question; "welcome" before the first one. */
export type SemanticStep = DialogueStep | 'welcome'

/** What the talk is about, for a service that gives advice. */
export interface SemanticContext {
  currentQuestion?: {
    step: DialogueStep
    question: string
    choices: { value: string; label: string }[]
    intent?: DialogueAdvice['intent']
  }
  dialogueHistory: { role: 'user' | 'assistant'; content: string }[]
  productIds: number[]
  currency: string
}

/** What the draft says of the brief, in the words of the service. */
export function semanticBrief(draft: CreationDraft) {
  const { sceneConfirmed, holidayMode, priceDecision, priceText, assetsChoice } = createDialogueState(draft)
  const { scene, theme, facts, timing, style } = draft
  return {
    scene: sceneConfirmed ? scene : '',
    theme,
    content: facts,
    holidayMode,
    priceMode: priceDecision,
    priceText,
    timing,
    style,
    assetsChoice,
  }
}

function contextFields({ currentQuestion, dialogueHistory, productIds, currency }: SemanticContext) {
  return {
    contract: 4,
    ...(currentQuestion && {
      currentQuestion: {
        ...currentQuestion,
        question: cutText(currentQuestion.question, 500),
        choices: currentQuestion.choices
          .slice(0, 20)
          .map(({ value, label }) => ({ value: cutText(value, 200), label: cutText(label, 200) })),
      },
    }),
    dialogueHistory: dialogueHistory
      .filter(({ content }) => content.trim())
      .slice(-12)
      .map(({ role, content }) => ({ role, content: cutText(content, 1000) })),
    productIds: [...new Set(productIds.filter(isId))].slice(0, 10),
    ...(SUPPORTED_CURRENCIES.some((one) => one === currency) && { currency }),
  }
}

export type SemanticRequest = ReturnType<typeof buildSemanticRequest>

export function buildSemanticRequest(
  draft: CreationDraft,
  message: string,
  step: SemanticStep,
  context?: SemanticContext,
) {
  const brief = semanticBrief(draft)
  const said = draft.messages.filter(({ role, text }) => role !== 'assistant' && text.trim())
  return {
    message: message.trim(),
    currentBrief: { version: 1, ...brief, priceMode: brief.priceMode === 'content' ? '' : brief.priceMode },
    step,
    history: said.slice(-12).map(({ text }) => ({ role: 'user', content: cutText(text, 8000) })),
    ...(context && contextFields(context)),
  }
}
