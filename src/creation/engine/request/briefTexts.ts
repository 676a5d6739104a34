import type { Store } from '@/core/api/stores'
import { cutText } from '@/core/text/lengths'
import type { GenerationLanguage } from '@/generation/generationLanguages'
import type { CreationDraft } from '../draft/creationDraft'

/** The words of a draft as the generator gets them. */

const HEADLINE_LENGTH = 60
const SEPARATORS: Partial<Record<GenerationLanguage, string>> = { ar: '، ', 'en-US': ', ' }

export const lines = (...texts: readonly (string | false | undefined)[]) => texts.filter(Boolean).join('\n')

const cut = (text: string) => cutText(text.trim(), HEADLINE_LENGTH).trim()

/** "Latte, Mocha", without a separator at the end where the names are too many. */
export function itemNamesHeadline(
  { items, language }: Pick<CreationDraft, 'items' | 'language'>,
  fallback: string,
): string {
  const names = items.map(({ name }) => cut(name)).filter(Boolean)
  return cut(names.join(SEPARATORS[language] ?? '、') || fallback).replace(/[、,،\s]+$/, '')
}

/** A template always has a headline: the theme, the items or its own name. */
export function draftHeadline(draft: CreationDraft): string {
  if (draft.method !== 'template') return draft.theme
  return draft.theme.trim() || itemNamesHeadline(draft, draft.template?.name ?? '')
}

/** The name that an ad shows of its store, unless the merchant leaves it out. */
export function shownStoreName({ showStoreName }: CreationDraft, store: Store | undefined): string {
  return showStoreName !== false && store ? store.name : ''
}
