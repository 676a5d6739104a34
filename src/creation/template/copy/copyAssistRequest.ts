import type { GenerationLanguage } from '@/generation/generationLanguages'
import type { CreationDraft } from '../../engine/draft/creationDraft'
import type { CreationItem } from '../../engine/draft/creationItem'
import type { Market } from '../../engine/draft/draftOptions'

/** The words of an ad, as the AI suggests them. */
export interface CopySuggestion {
  headline: string
  sellingPoints: string
}

type CopyItem = Partial<Pick<CreationItem, 'name' | 'specification' | 'category' | 'description' | 'image'>>

export interface CopyAssistRequest extends Partial<CopySuggestion> {
  language: GenerationLanguage
  market?: Market
  items?: CopyItem[]
  images?: { url: string; note?: string }[]
  /** The last suggestion: the next one is to differ from it. */
  avoid?: Partial<CopySuggestion>
}

const MAX_ITEMS = 20
const MAX_IMAGES = 10

/** The trimmed texts, without the blank ones. */
function filled<Field extends string>(texts: Partial<Record<Field, string>>): Partial<Record<Field, string>> {
  const trimmed = Object.entries<string | undefined>(texts).map(([field, text]) => [field, text?.trim()])
  return Object.fromEntries(trimmed.filter(([, text]) => text)) as Partial<Record<Field, string>>
}

const isEmpty = (record: object) => Object.keys(record).length === 0

/** What the AI is to write about; null while the draft says nothing. */
export function buildCopyAssistRequest(
  draft: CreationDraft,
  previous?: CopySuggestion | null,
): CopyAssistRequest | null {
  const { language, market, theme, facts, imageNotes = {} } = draft
  const texts = filled({ headline: theme, sellingPoints: facts })
  const items = draft.items
    .slice(0, MAX_ITEMS)
    .map(({ name, specification, category, description, image }) =>
      filled({ name, specification, category, description, image }),
    )
    .filter(({ name, description, image }) => name ?? description ?? image)
  const images = draft.images.slice(0, MAX_IMAGES).flatMap((address) => {
    const url = address.trim()
    return url ? { url, ...filled({ note: imageNotes[address] }) } : []
  })
  if (isEmpty(texts) && items.length + images.length === 0) return null

  const avoid = filled({ headline: previous?.headline, sellingPoints: previous?.sellingPoints })
  return {
    language,
    ...(market && { market }),
    ...texts,
    ...(items.length > 0 && { items }),
    ...(images.length > 0 && { images }),
    ...(!isEmpty(avoid) && { avoid }),
  }
}
