import { showToast } from 'vant'
import { sameUser } from '@/core/async/sameUser'
import type { Outcome } from '@/core/async/sendOnce'
import {
  gotNoAnswer,
  isAIConsentRequiredError,
  isBillingBlockError,
  priceChangeReason,
  serviceErrorText,
} from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { plainCopy } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { updateAd } from '@/core/api/ads'
import { draftBrandStore } from '@/creation/engine/draft/brand'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { syncItemPrices } from '@/creation/engine/prices/storePrices'
import { buildAdPayload } from '@/creation/engine/request/adPayload'
import { buildGenerationRequest } from '@/creation/engine/request/generationRequest'
import { createAdOnce } from '@/creation/engine/session/adCreation'
import { orderOnce, type FoundTask, type GenerationOrder } from '@/creation/engine/session/generationOrder'
import { readPriceConflict } from '@/creation/engine/session/priceConflict'
import type { CreatorTaskEntry } from './taskCard'

type Changes = Partial<CreatorTaskEntry>

/**
 * "blocked": neither this one nor the next is made before the merchant has changed something about the account. "cutOff":
 * there was no signal.
 */
export type Ordered =
  { kind: 'done'; task: FoundTask } | { kind: 'blocked' | 'refused' | 'unknown' | 'cutOff' }

const payloadOf = (draft: CreationDraft) =>
  buildAdPayload(draft, draftBrandStore(draft, useContextStore().stores))

/** Once the first try can no longer arrive, the next one counts as the first: a refusal then means that nothing was made. */
function settleLost(once: { open: { value: unknown }; mayBeLate: () => boolean; settle: () => void }): void {
  if (once.open.value && !once.mayBeLate()) once.settle()
}

/**
 * What a card's latest order left behind, once its outcome is known from elsewhere. Gives the display's task that it was
 * for, where this phone knows.
 */
export function settleOrder({ localId, adId, requestId }: CreatorTaskEntry): string | undefined {
  const userId = useUserStore().userInfo?.id
  createAdOnce(userId, localId).settle()
  const order = orderOnce(userId, adId)
  // The ad's own page may have ordered something since.
  const open = adId ? order.open.value : null
  if (open?.body.requestId !== requestId) return undefined
  order.settle()
  return open.flow
}

/** The reason stays with the card, and new prices go into its brief, so that the next order is made of them. */
function refuse(card: CreatorTaskEntry, draft: CreationDraft, error: unknown): Changes {
  const conflict = readPriceConflict(error)
  const failed = { status: 'failed', notSubmitted: true, uncertain: false } as const
  if (conflict?.kind !== 'changed')
    return { ...failed, errorMsg: priceChangeReason(error) || serviceErrorText(error) }
  const draftSnapshot = plainCopy(draft)
  syncItemPrices(draftSnapshot, conflict.amounts)
  // Only for whoever opens the ad itself: the order names its prices.
  if (card.adId) updateAd(card.adId, payloadOf(draftSnapshot), { silent: true }).catch(() => {})
  return { ...failed, errorMsg: 'price_changed', draftSnapshot }
}

/**
 * Makes the ad of a card and has it generated. Both are sent once, however often this is called with the same request id.
 */
export async function orderCard(
  card: CreatorTaskEntry,
  draft: CreationDraft,
  place: Pick<GenerationOrder, 'afterTaskId' | 'flow'>,
  note: (changes: Changes) => void,
): Promise<Ordered> {
  const userId = useUserStore().userInfo?.id
  const isSameUser = sameUser()
  const { localId, requestId, conversationId, messageId, title } = card
  let { adId } = card

  function end(outcome: Exclude<Outcome<unknown, unknown>, { kind: 'done' }>): Ordered {
    const { kind, error } = outcome
    if (!isSameUser()) return { kind: 'unknown' }
    if (kind === 'unknown') {
      note({ status: 'unknown', uncertain: true })
      return { kind: gotNoAnswer(error) ? 'cutOff' : kind }
    }
    if (isBillingBlockError(error) || isAIConsentRequiredError(error)) {
      note({ status: 'failed', notSubmitted: true, uncertain: false, errorMsg: '' })
      return { kind: 'blocked' }
    }
    note(refuse({ ...card, adId }, draft, error))
    return { kind }
  }

  if (!adId) {
    const creation = createAdOnce(userId, localId)
    settleLost(creation)
    const made = await creation.submit({ requestId: `ad-${requestId}`, body: payloadOf(draft) })
    if (made.kind !== 'done') {
      const ended = end(made)
      // A refused generation tells its reason by itself.
      if (ended.kind === 'refused') showToast(serviceErrorText(made.error) || t('common.requestFailed'))
      return ended
    }
    if (!isSameUser()) return { kind: 'unknown' }
    adId = made.answer
    note({ adId })
  }
  const order = orderOnce(userId, adId)
  settleLost(order)
  const request = buildGenerationRequest(draft, draftBrandStore(draft, useContextStore().stores))
  const outcome = await order.submit({
    kind: 'generate',
    body: { ...request, requestId, conversationId, messageId },
    adName: title,
    templateKey: draft.template?.key,
    ...place,
  })
  if (outcome.kind !== 'done') return end(outcome)
  return isSameUser() ? { kind: 'done', task: outcome.answer } : { kind: 'unknown' }
}
