import { t } from '@/core/messages/catalog'
import type { DialogueState, DialogueStep } from '@/creation/engine/dialogue/dialogueState'
import { materialCount, type Materials } from '@/creation/engine/dialogue/pendingMaterials'
import { noteLater } from '@/creation/engine/dialogue/laterWishes'
import { STEP_ANSWER_LIMITS } from '@/creation/engine/dialogue/steps'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { isCreationScene, type CreationScene } from '@/creation/engine/draft/draftOptions'
import { isItemPriceMissing } from '@/creation/engine/draft/itemPrices'
import { checkPriceAnswer, type AnswerProblem } from '@/creation/engine/prices/priceAnswer'
import { mentionsPrice } from '@/creation/engine/prices/priceWords'
import { pricesInCopy } from '@/creation/engine/prices/priceTexts'
import {
  answerPrices,
  decidePrices,
  keepAll,
  keepLatest,
  priceChoices,
} from '@/creation/engine/prices/saidPrices'

/** What the merchant has said freely, all together. */
export const MAX_REQUIREMENTS = 6000

/** Wishes in the merchant's own words, one below the other. */
export const withRequirement = (requirements: string, text: string) =>
  [requirements, text].filter(Boolean).join('\n')

const tooLong = (n: number): AnswerProblem => ({ key: 'creatorFlow.tooLong', params: { n } })

export const requirementProblem = (requirements: string, text: string) =>
  withRequirement(requirements, text).length > MAX_REQUIREMENTS ? tooLong(MAX_REQUIREMENTS) : null

const holidayModes = {
  blessing: /祝福|祝[賀贺]|greet|bless|wish|تهن[ئي]|معايدة/i,
  promotion: /活[动動]|促[销銷]|[优優]惠|promot|offer|عرض|عروض|تخفيض|خصم/i,
}

/** What a holiday ad is for, in whatever words it was said. */
export function holidayModeIn(answer: string): DialogueState['holidayMode'] {
  if (answer === 'blessing' || answer === 'promotion') return answer
  if (holidayModes.blessing.test(answer)) return 'blessing'
  return holidayModes.promotion.test(answer) ? 'promotion' : ''
}

function priceProblem(value: string, draft: CreationDraft, { items }: Materials): AnswerProblem | null {
  if (value === 'content' || value === 'items') {
    const place = items.findIndex(isItemPriceMissing)
    const name = items[place]?.name || t('creatorFlow.trayItemName', { n: place + 1 })
    return place < 0 ? null : { key: 'creatorFlow.itemPriceMissing', params: { name } }
  }
  if (value === 'hidden') return checkPriceAnswer('hidden', '', { ...draft, items })
  if (value !== 'store') return checkPriceAnswer('custom', value, { ...draft, items })
  const hasAll = items.length > 0 && items.every(({ price }) => price.storeAmount !== null)
  return hasAll ? null : { key: 'creatorFlow.storePriceMissing' }
}

/** What keeps an answer from being taken. */
export function answerProblem(
  draft: CreationDraft,
  step: DialogueStep,
  value: string,
  materials: Materials,
): AnswerProblem | null {
  const limit = STEP_ANSWER_LIMITS[step]
  // Among prices, only words count.
  if (step !== 'price' && value.length > limit) return tooLong(limit)
  switch (step) {
    case 'scene':
      return isCreationScene(value) ? null : requirementProblem(draft.requirements, value)
    case 'holidayMode':
      return holidayModeIn(value) ? null : { key: 'creatorFlow.holidayModeRequired' }
    case 'price':
      return priceProblem(value, draft, materials)
    case 'assets':
      if (!['provided', 'later', 'none'].includes(value)) return { key: 'creatorChat.assetsUnclear' }
      return value !== 'provided' || materialCount(materials) > 0 ? null : { key: 'creatorFlow.noMaterials' }
    default:
      return null
  }
}

/** What was settled for another purpose is asked again. True when there was something. */
export function changeScene(draft: CreationDraft, dialogue: DialogueState, scene: CreationScene): boolean {
  const hadOther = dialogue.sceneConfirmed && scene !== draft.scene
  draft.scene = scene
  if (!hadOther) return false
  // Whoever wants no prices and has no offer chooses another purpose.
  if (dialogue.priceDraft?.mode === 'hidden') decidePrices(draft, dialogue, 'hidden')
  const { priceDecision, priceText, holidayMode, omitTiming } = dialogue
  const hadTerms = Boolean(priceDecision || priceText || holidayMode || omitTiming || draft.timing)
  Object.assign(dialogue, { priceDecision: '', holidayMode: '', omitTiming: false })
  draft.timing = ''
  return hadTerms
}

function answerScene(draft: CreationDraft, dialogue: DialogueState, value: string): string {
  const scene = isCreationScene(value) ? value : 'custom'
  if (scene !== value) draft.requirements = withRequirement(draft.requirements, value)
  const hadTerms = changeScene(draft, dialogue, scene)
  dialogue.sceneConfirmed = true
  return hadTerms ? 'creatorFlow.sceneChangedReset' : ''
}

/** Other words may say other prices. True when some were settled. */
export function changeContent(draft: CreationDraft, dialogue: DialogueState, content: string): boolean {
  if (content === draft.facts) return false
  const addsNoPrice = draft.facts === '' && !mentionsPrice(content)
  const hadPrices = !addsNoPrice && Boolean(dialogue.priceDecision || dialogue.priceText)
  if (!addsNoPrice) dialogue.priceDecision = ''
  draft.facts = content
  return hadPrices
}

function answerPrice(draft: CreationDraft, dialogue: DialogueState, value: string): void {
  const choices = dialogue.pricedTwice && priceChoices(draft, dialogue)
  if (value === choices?.latest) return keepLatest(draft, dialogue)
  if (value === choices?.both) return keepAll(draft, dialogue)
  if (value === 'hidden' || value === 'store' || value === 'items')
    return decidePrices(draft, dialogue, value)
  const isHidden = dialogue.priceDraft?.mode === 'hidden' && !checkPriceAnswer('hidden', value, draft)
  if (isHidden) return decidePrices(draft, dialogue, 'hidden', value)
  answerPrices(draft, dialogue, value === 'content' ? pricesInCopy(draft) : value)
}

/** Writes an answer into the draft. The result is the key of what the merchant is to know about it. */
export function takeAnswer(
  draft: CreationDraft,
  dialogue: DialogueState,
  step: DialogueStep,
  value: string,
): string {
  if (step === 'theme' || step === 'content' || step === 'style') noteLater(dialogue, value)
  switch (step) {
    case 'scene':
      return answerScene(draft, dialogue, value)
    case 'content':
      return changeContent(draft, dialogue, value) ? 'creatorFlow.contentChangedReset' : ''
    case 'price':
      answerPrice(draft, dialogue, value)
      return ''
    case 'holidayMode':
      dialogue.holidayMode = holidayModeIn(value)
      return ''
    case 'timing':
      dialogue.omitTiming = value === 'omit'
      draft.timing = dialogue.omitTiming ? '' : value
      return ''
    case 'assets':
      dialogue.assetsChoice = value as DialogueState['assetsChoice']
      return ''
    case 'theme':
    case 'style':
      draft[step] = value
      return ''
  }
}
