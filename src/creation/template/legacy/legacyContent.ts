import { LEGACY_FIELDS, legacyFieldText, type LegacyField } from '../../engine/dialogue/legacyFields'
import type { PendingMaterials } from '../../engine/dialogue/pendingMaterials'
import type { CreationDraft } from '../../engine/draft/creationDraft'

/** What a draft brings along from a chat, and the template form has no fields for. */
export interface LegacyContent {
  fields: { key: LegacyField; value: string }[]
  /** Typed and not sent; empty for none. */
  composer: string
  /** Picked and not sent. */
  pending: PendingMaterials | null
}

export function legacyContent(draft: CreationDraft): LegacyContent {
  const { composer = '', pending = null } = draft.dialogue ?? {}
  const fields = LEGACY_FIELDS.map((key) => ({ key, value: legacyFieldText(draft, key) }))
  return {
    fields: fields.filter(({ value }) => value.trim()),
    composer: composer.trim() && composer,
    pending,
  }
}
