import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { lineageOf } from '@/creation/engine/session/useSaving'
import { briefOfCard, type CreatorTaskEntry } from './taskCard'
import { useCardChecks } from './useCardChecks'
import { useCardOrders } from './useCardOrders'
import { useCloudConversation } from './useCloudConversation'

/** A talk that keeps what it made: its cards, on this phone and the next. */
export function useCreatorConversation(creator: Creator) {
  const { work, editing, generation } = creator
  const conversation = useCloudConversation(creator)
  const { awaited, ...orders } = useCardOrders(creator, conversation)
  const { queryCards, ...checks } = useCardChecks(conversation)

  /** Goes on from the brief of a card. False where that is not known, or the draft is not to be touched. */
  function loadTaskBrief({ draftSnapshot }: CreatorTaskEntry): boolean {
    if (!draftSnapshot || work.isLocked.value || work.media.value.length > 0) return false
    const current = work.plain.value
    const { ratio, outputType, mode } = current
    work.draft.value = {
      ...briefOfCard(draftSnapshot, current),
      // A saved ad stays the version that it is.
      ...(work.adId.value > 0 && lineageOf(current)),
      ...(editing.isSpecLocked.value && { ratio, outputType, mode }),
    }
    generation.accepted.value = false
    return true
  }

  return { ...conversation, ...orders, ...checks, queryBatch: () => queryCards(awaited.value), loadTaskBrief }
}

export type CreatorConversation = ReturnType<typeof useCreatorConversation>
