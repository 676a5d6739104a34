import { getCurrency } from '@/core/format/money'
import { asText, isId, isRecord } from '@/core/records'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import { keptNames } from '@/core/storage/workStorage'
import { createCreationDraft, readCreationDraft, type CreationDraft } from '../draft/creationDraft'

const EDITING_STEPS = ['intent', 'materials', 'brief', 'review'] as const
/** How far the merchant has come with the brief. */
export type EditingStep = (typeof EDITING_STEPS)[number]

/** What a reload or a visit to another page must not lose. */
export interface SessionCopy {
  /** The ad that the draft is saved as; 0 for none. */
  adId: number
  step: EditingStep
  /** Null while the ad has all of it. */
  draft: CreationDraft | null
  /** The draft without the changes that are nowhere saved. Null where all of it is such a change. */
  baseline: CreationDraft | null
  /** The page was saving when it was closed: what it sent may arrive a moment later. */
  isSaving?: boolean
  /** It was answered in a talk, and only the talk has it. */
  lacksAd?: boolean
  /** From a generation without a result, to the brief. */
  hasGoneBack?: boolean
  /** When it was written last. */
  keptAt?: number
  /** The merchant's setting at that time. */
  currency?: string
}

function readCopy(value: unknown): SessionCopy | null {
  if (!isRecord(value)) return null
  return {
    adId: isId(value.adId) ? value.adId : 0,
    step: EDITING_STEPS.find((step) => step === value.step) ?? 'brief',
    draft: readCreationDraft(value.draft),
    baseline: readCreationDraft(value.baseline),
    isSaving: value.isSaving === true,
    lacksAd: value.lacksAd === true,
    hasGoneBack: value.hasGoneBack === true,
    keptAt: Number(value.keptAt) || 0,
    currency: asText(value.currency),
  }
}

const keysOf = (userId: number | undefined) => `creator-draft:${userId ?? 0}:`

export function sessionCopy(userId: number | undefined, draftId: string): StoredRecord<SessionCopy> {
  const record = storedRecord({ key: keysOf(userId) + draftId, read: readCopy, storage: 'work' })
  return {
    ...record,
    write: (copy) => record.write({ ...copy, keptAt: Date.now(), currency: getCurrency() }),
  }
}

/** The names of all drafts that are kept for a merchant. */
export const keptDraftIds = (userId: number | undefined) => keptNames(keysOf(userId))

/** Under which a work is opened that was found in a list. */
export const draftIdOfAd = (adId: number) => `ad-${adId}`

/** Takes what was typed and not sent along to another work. */
export function carryComposer(userId: number | undefined, adId: number, text: string): void {
  const withComposer = (composer: string) =>
    ({ ...createCreationDraft(), dialogue: { composer } }) as CreationDraft
  const copy = { adId, step: 'brief', draft: withComposer(text), baseline: withComposer('') } as const
  sessionCopy(userId, draftIdOfAd(adId)).write(copy)
}
