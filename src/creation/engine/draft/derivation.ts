import { AD_NAME_MAX } from '@/core/api/adRecord'
import { plainCopy } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import type { CreationDraft, DraftAncestor, DraftOrigin } from './creationDraft'
import { CREATION_RATIOS, MAIN_RATIOS, type CreationRatio, type VideoDuration } from './draftOptions'

/** How one ad grows out of another. What changes its shape or medium is a work of its own, not a newer version. */

const ANEW = { parentAdId: 0, revision: 1, ancestors: [] }

/** The finished ad that a draft was begun from; 0 for none. */
export const originIdOf = ({ parentAdId, derivedFrom }: CreationDraft) => parentAdId || (derivedFrom?.id ?? 0)

/** The other shapes that an ad can be made in, where its template offers them. */
export function derivableRatios(ratio: string, offered?: readonly string[]): CreationRatio[] {
  return MAIN_RATIOS.filter((one) => one !== ratio && (offered?.includes(one) ?? true))
}

const ratioAtEnd = new RegExp(`\\s·\\s(${CREATION_RATIOS.join('|')})$`)

/** "Lunch · 16:9" from "Lunch · 9:16". */
export function ratioSuffixedName(name: string, ratio: string): string {
  const suffix = ` · ${ratio}`
  const plainName = name.trim().replace(ratioAtEnd, '').trim()
  return cutText(plainName, AD_NAME_MAX - suffix.length).trimEnd() + suffix
}

/** The same idea in another shape, begun from a finished ad. */
export function deriveDraft(
  draft: CreationDraft,
  ad: { id: number; name: string },
  ratio: CreationRatio,
  videoDuration: VideoDuration = draft.videoDuration,
): CreationDraft {
  const copy = plainCopy(draft)
  return {
    ...copy,
    ...ANEW,
    creativeId: draft.creativeId ?? ad.id,
    derivedFrom: { id: ad.id, ratio: draft.ratio, outputType: draft.outputType },
    name: ratioSuffixedName(ad.name || draft.name, ratio),
    ratio,
    videoDuration,
    messages: [
      ...copy.messages,
      { role: 'assistant', text: '', key: 'creatorFlow.derivedMessage', at: new Date().toISOString() },
    ],
  }
}

/** The next version, with what was asked for in an earlier one. */
export function withBriefOf(next: CreationDraft, earlier: CreationDraft): CreationDraft {
  const { name, parentAdId, revision, ancestors } = next
  const copy = plainCopy(earlier)
  const dialogue = copy.dialogue && { ...copy.dialogue, composer: '', pending: null }
  return { ...copy, ...(dialogue && { dialogue }), name, parentAdId, revision, ancestors }
}

/** The version that a draft changes, when it is to have another shape or medium. */
function forkedFrom(draft: CreationDraft): DraftAncestor | undefined {
  const { parentAdId, ancestors, ratio, outputType } = draft
  const last = ancestors.at(-1)
  if (!parentAdId || last?.id !== parentAdId || !last.ratio || !last.outputType) return undefined
  return last.ratio !== ratio || last.outputType !== outputType ? last : undefined
}

export function needsFork(draft: CreationDraft): boolean {
  return forkedFrom(draft) !== undefined
}

/** The draft as the beginning of a work of its own. Unchanged when it need not be one. */
export function forkDraft(draft: CreationDraft): CreationDraft {
  const origin = forkedFrom(draft)
  if (!origin) return draft
  const { id, ratio, outputType } = origin
  const hasNewShape = ratio !== draft.ratio && draft.name.trim() !== ''
  return {
    ...plainCopy(draft),
    ...ANEW,
    creativeId: draft.creativeId ?? id,
    derivedFrom: { id, ratio, outputType },
    ...(hasNewShape && { name: ratioSuffixedName(draft.name, draft.ratio) }),
  }
}

/** The same for one of several that are made of a finished ad at once: of its versions, only the newest is listed. */
export function beginWork(draft: CreationDraft): CreationDraft {
  const { parentAdId, creativeId = parentAdId } = draft
  return parentAdId ? { ...draft, ...ANEW, creativeId } : draft
}

/** Whether a draft makes a film of a picture, or the other way round. */
export function isMediaDerivation(
  origin: Pick<DraftOrigin, 'ratio' | 'outputType'>,
  { ratio, outputType }: Pick<CreationDraft, 'ratio' | 'outputType'>,
): boolean {
  return Boolean(origin.outputType) && origin.outputType !== outputType && origin.ratio === ratio
}

/** What sets a draft apart from the ad that it was begun from. */
export function derivationKind(draft: CreationDraft): 'media' | 'size' | null {
  const origin = forkedFrom(draft) ?? (draft.parentAdId ? undefined : draft.derivedFrom)
  if (!origin) return null
  return isMediaDerivation(origin, draft) ? 'media' : 'size'
}
