import type { CreationDraft } from '../draft/creationDraft'

/** What only the chat asks for. The template form folds it away, and a template does without the price text. */
export const LEGACY_FIELDS = [
  'priceText',
  'timing',
  'style',
  'requirements',
  'referenceNotes',
  'referenceLink',
] as const
export type LegacyField = (typeof LEGACY_FIELDS)[number]
export const TEMPLATE_UNUSED_LEGACY_FIELDS: readonly LegacyField[] = ['priceText']

export function legacyFieldText(draft: CreationDraft, field: LegacyField): string {
  if (field === 'timing' || field === 'style' || field === 'requirements') return draft[field]
  return draft.dialogue?.[field] ?? ''
}
