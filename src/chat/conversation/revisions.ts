import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { isSame } from '@/creation/engine/session/catchUp'
import type { ConversationRecord } from './conversation'
import type { ConversationCopy } from './localCopies'
import type { CreatorTaskEntry } from './taskCard'

/** What was said, whenever that was. The rest is not sent yet, or tells where the merchant is looking. */
function said(draft: CreationDraft) {
  const nowhere = { composer: '', pending: null, priceDraft: null, current: '', advice: null }
  const messages = draft.messages.map((message) => ({ ...message, at: '' }))
  return { ...draft, messages, dialogue: { ...createDialogueState(draft), ...nowhere } }
}

/** The same was said in both, whatever is being typed. */
export const isSaidAlike = (one: CreationDraft, other: CreationDraft) => isSame(said(one), said(other))

/** What the service cannot find out by itself: the rest of a card follows from its generation. */
const ordersOf = (cards: readonly CreatorTaskEntry[]) =>
  cards.map(({ localId, requestId, adId, taskId, notSubmitted }) =>
    [localId, requestId, adId, taskId, notSubmitted].join(),
  )

type Standing = Pick<ConversationRecord, 'draft' | 'tasks'>
const nothing: Standing = { draft: null, tasks: [] }

/** What a page knows of the revisions that the cloud has of its conversation. No clock has a say in it. */
export function createRevisions() {
  let revision = 0
  /** What the revision holds. */
  let saved = nothing
  /** Snapshots that were sent and not answered, by their times. */
  let unanswered: string[] = []

  const hasUnsaved = (draft: CreationDraft) => !saved.draft || !isSaidAlike(draft, saved.draft)

  return {
    latest: () => revision,
    /** Something was said that the revision does not have. */
    hasUnsaved,
    /** The revision has all of it, down to what is being typed. */
    hasAll: (draft: CreationDraft, cards: readonly CreatorTaskEntry[]) =>
      isSame(draft, saved.draft) && isSame(ordersOf(cards), ordersOf(saved.tasks)),
    /** For the phone's copy. */
    noteFor: (draft: CreationDraft) => ({ revision, unanswered, hasUnsaved: hasUnsaved(draft) }),
    /** Goes on from the phone's copy. */
    goOn(copy: ConversationCopy): void {
      ;({ revision, unanswered } = copy)
      saved = copy.hasUnsaved ? nothing : copy
    },
    /** There is no copy: whatever the page began with gives way. */
    begin: (draft: CreationDraft) => void (saved = { draft, tasks: [] }),
    send: (writtenAt: string) => void (unanswered = [...unanswered, writtenAt]),
    confirm(next: number, standing: Standing): void {
      revision = next
      saved = standing
      unanswered = []
    },
    /** A save of this page got through, and its answer did not. */
    skipTo: (next: number) => void (revision = next),
    /** The cloud has none. */
    reset(): void {
      revision = 0
      saved = nothing
    },
    /** It is what this page has gone on from, or has sent itself. */
    isKnown: (found: ConversationRecord, draft: CreationDraft) =>
      found.revision === revision ||
      unanswered.includes(found.writtenAt) ||
      (found.draft !== null && isSaidAlike(found.draft, draft)),
  }
}
