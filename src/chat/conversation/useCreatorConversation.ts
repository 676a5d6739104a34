import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { briefOfCard, type CreatorTaskEntry } from './taskCard'
import { useCardOrders } from './useCardOrders'
import { useCloudConversation } from './useCloudConversation'

/** A talk that keeps what it made: its cards, on this phone and the next. */
export function useCreatorConversation(creator: Creator) {
  const { work, generation } = creator
  const conversation = useCloudConversation(creator)
  const orders = useCardOrders(creator, conversation)

  /** Goes on from the brief of a card. False where that is not known, or the draft is not to be touched. */
  function loadTaskBrief({ draftSnapshot }: CreatorTaskEntry): boolean {
    if (!draftSnapshot || work.isLocked.value || work.media.value.length > 0) return false
    work.draft.value = briefOfCard(draftSnapshot, work.plain.value)
    generation.accepted.value = false
    return true
  }

  return { ...conversation, ...orders, loadTaskBrief }
}

export type CreatorConversation = ReturnType<typeof useCreatorConversation>
