import type { LegacyField } from '../../engine/dialogue/legacyFields'
import { applyPendingMaterials } from '../../engine/dialogue/pendingMaterials'
import type { CreationDraft } from '../../engine/draft/creationDraft'

export function writeLegacyField(draft: CreationDraft, field: LegacyField, text: string): void {
  if (field === 'timing' || field === 'style' || field === 'requirements') draft[field] = text
  else if (draft.dialogue) draft.dialogue[field] = text
}

export function discardUnsent({ dialogue }: CreationDraft): void {
  if (dialogue) Object.assign(dialogue, { composer: '', pending: null })
}

/** Takes what was typed and picked in the chat into the ad, as if it had been sent. */
export function adoptUnsent(draft: CreationDraft): void {
  const { composer = '', pending = null } = draft.dialogue ?? {}
  if (composer.trim()) {
    draft.requirements = [draft.requirements.trim(), composer.trim()].filter(Boolean).join('\n')
  }
  if (pending) applyPendingMaterials(draft, pending)
  discardUnsent(draft)
}
