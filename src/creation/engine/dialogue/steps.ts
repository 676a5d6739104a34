import type { CreationDraft } from '../draft/creationDraft'
import { isItemPriceMissing } from '../draft/itemPrices'
import { createDialogueState, DIALOGUE_STEPS, type DialogueStep } from './dialogueState'
import { materialCount } from './pendingMaterials'

/** In UTF-16 units, as text fields count. */
export const STEP_ANSWER_LIMITS: Readonly<Record<DialogueStep, number>> = {
  scene: 1000,
  theme: 120,
  holidayMode: 1000,
  content: 4000,
  price: 4000,
  timing: 1000,
  style: 1000,
  assets: 1000,
}

/** The ad makes an offer, so it needs its terms and dates. */
export function isPromotion({ scene, dialogue }: Pick<CreationDraft, 'scene' | 'dialogue'>): boolean {
  return scene === 'promotion' || dialogue?.holidayMode === 'promotion'
}

/** The questions that a draft needs answers to. */
export function dialogueStepsFor(draft: CreationDraft): DialogueStep[] {
  const { scene, dialogue } = draft
  const hasPrice = scene === 'launch' || scene === 'menu' || scene === 'product' || isPromotion(draft)
  const asksFor: Partial<Record<DialogueStep, boolean>> = {
    holidayMode: scene === 'holiday',
    price: hasPrice || Boolean(dialogue?.priceText || dialogue?.pricedTwice),
    timing: isPromotion(draft),
  }
  return DIALOGUE_STEPS.filter((step) => asksFor[step] ?? true)
}

const isFilled = (text: string) => text.trim() !== ''

export function isStepAnswered(draft: CreationDraft, step: DialogueStep): boolean {
  const dialogue = createDialogueState(draft)
  switch (step) {
    case 'scene':
      return dialogue.sceneConfirmed
    case 'theme':
      return isFilled(draft.theme)
    case 'holidayMode':
      return dialogue.holidayMode !== ''
    case 'content':
      return isFilled(draft.facts) || draft.items.length > 0
    case 'price':
      return Boolean(dialogue.priceDecision && !dialogue.pricedTwice) && !draft.items.some(isItemPriceMissing)
    case 'timing':
      return isFilled(draft.timing) || dialogue.omitTiming
    case 'style':
      return isFilled(draft.style) || draft.template !== null
    case 'assets':
      return dialogue.assetsChoice === 'provided' ? materialCount(draft) > 0 : dialogue.assetsChoice !== ''
  }
}

/** Empty when the brief is complete. */
export function nextDialogueStep(draft: CreationDraft): DialogueStep | '' {
  return dialogueStepsFor(draft).find((step) => !isStepAnswered(draft, step)) ?? ''
}

/** The merchant has typed or picked something and not sent it. */
export function hasUnsentInput({ dialogue }: Pick<CreationDraft, 'dialogue'>): boolean {
  return Boolean(dialogue?.composer?.trim() || dialogue?.pending)
}
