import { asRecord, asText } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import { KEYWORD_LENGTH } from '@/templates/catalog/filters'

export const TEMPLATE_CATEGORIES = ['all', 'image', 'menu', 'video', 'layout'] as const
const MEDIA = ['all', 'image', 'video'] as const

/** What narrows the templates down. */
export interface TemplateChoiceFilters {
  /** As typed. */
  keyword: string
  kind: (typeof MEDIA)[number]
  category: (typeof TEMPLATE_CATEGORIES)[number]
}

/** Whatever does not read narrows nothing. */
export function readChoiceFilters(kept: unknown): TemplateChoiceFilters {
  const { keyword, kind, category } = asRecord(kept)
  return {
    keyword: cutText(asText(keyword), KEYWORD_LENGTH),
    kind: MEDIA.find((known) => known === kind) ?? 'all',
    category: TEMPLATE_CATEGORIES.find((known) => known === category) ?? 'all',
  }
}
