import type { PriceDraft } from '../dialogue/dialogueState'
import { isPromotion, STEP_ANSWER_LIMITS } from '../dialogue/steps'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { isTypedMenu } from './pastedItems'
import { pricesInCopy } from './priceTexts'
import { hasOfferRule, hasPriceRule, mentionsPrice } from './priceWords'
import { wordsBesidePrices } from './saidPrices'

export interface AnswerProblem {
  key: string
  params?: { n: number } | { name: string }
}

/** What a pasted list says beside a dish may be a price that was left open, such as "28 / 32". */
function hasPriceInWords({ name, specification, price }: CreationItem): boolean {
  const isOpen = price.amount === null && price.storeAmount === null
  return mentionsPrice(`${name}\n${specification}`) || (isOpen && /(^| · )[\d\s.,/]+$/.test(specification))
}

/** What keeps an answer to the price question from being taken. */
export function checkPriceAnswer(
  mode: PriceDraft['mode'],
  answer: string,
  draft: CreationDraft,
): AnswerProblem | null {
  const limit = STEP_ANSWER_LIMITS.price
  // Prices of dishes stand with these.
  const words = mode === 'custom' ? wordsBesidePrices(draft, answer) : answer
  if (words.length > limit) return { key: 'creatorFlow.tooLong', params: { n: limit } }
  if (mode === 'custom') {
    const lacking = isPromotion(draft) ? 'creatorFlow.offerRequired' : 'creatorFlow.priceRuleRequired'
    return hasPriceRule(answer) ? null : { key: lacking }
  }
  const isPricedMenu = draft.items.length === 0 && isTypedMenu(draft, draft.facts)
  if (isPricedMenu || pricesInCopy(draft) || draft.items.some(hasPriceInWords))
    return { key: 'creatorFlow.hiddenConflict' }
  if (mentionsPrice(answer)) return { key: 'creatorFlow.hiddenPriceInOffer' }
  const lacksOffer = isPromotion(draft) && !hasOfferRule(answer) && !hasOfferRule(draft.facts)
  return lacksOffer ? { key: 'creatorFlow.offerRuleRequired' } : null
}
