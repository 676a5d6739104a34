import { asRecord, asText } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import { KEYWORD_LENGTH } from '@/templates/catalog/filters'

export const START_TABS = ['free', 'templates'] as const
export type StartTab = (typeof START_TABS)[number]
export const TEMPLATE_CATEGORIES = ['all', 'image', 'menu', 'video', 'layout'] as const
const MEDIA = ['all', 'image', 'video'] as const

/** What narrows the templates down. */
export interface TemplateChoiceFilters {
  /** As typed. */
  keyword: string
  kind: (typeof MEDIA)[number]
  category: (typeof TEMPLATE_CATEGORIES)[number]
}

export interface StartState extends TemplateChoiceFilters {
  tab: StartTab
}

/** What the history kept of an earlier visit. Whatever does not read is as on the first one. */
export function readStartState(kept: unknown): StartState {
  const { tab, keyword, kind, category } = asRecord(kept)
  return {
    tab: START_TABS.find((known) => known === tab) ?? 'free',
    keyword: cutText(asText(keyword), KEYWORD_LENGTH),
    kind: MEDIA.find((known) => known === kind) ?? 'all',
    category: TEMPLATE_CATEGORIES.find((known) => known === category) ?? 'all',
  }
}
