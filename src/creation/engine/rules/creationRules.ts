import { isWebUrl } from '@/core/media/webUrl'
import { t } from '@/core/messages/catalog'
import { isGenerationLanguage } from '@/generation/generationLanguages'
import { isValidReferenceLink } from '../dialogue/referenceLink'
import { hasUnsentInput } from '../dialogue/steps'
import type { CreationDraft } from '../draft/creationDraft'
import {
  ACCEPTED_IMAGE_MODELS,
  CREATION_RATIOS,
  MARKETS,
  MAX_IMAGES,
  MAX_ITEMS,
  MAX_PAGES,
  MAX_REFERENCE_FILES,
  MAX_REFERENCE_IMAGES,
  OUTPUT_COUNTS,
  SAFE_INSETS,
  VIDEO_DURATIONS,
  VIDEO_RESOLUTIONS,
} from '../draft/draftOptions'
import { isItemPriceMissing } from '../draft/itemPrices'
import { isMenuImage, isPageSize } from '../draft/outputs'
import { imagesMissingNotes, referenceImageCount } from '../request/referenceImages'

const isBlank = (text: string) => text.trim() === ''

function lacksReference({ mode, reference, dialogue }: CreationDraft): boolean {
  if (mode !== 'remix' || reference) return false
  const { referenceLink = '', referenceNotes = '' } = dialogue ?? {}
  return !isValidReferenceLink(referenceLink) || isBlank(referenceNotes)
}

function isEmptyBrief({ theme, facts, requirements, items, images, characters }: CreationDraft): boolean {
  return [theme, facts, requirements].every(isBlank) && items.length + images.length + characters.length === 0
}

function hasTooManyPages(draft: CreationDraft): boolean {
  const { method, items, itemsPerPage } = draft
  if (items.length > MAX_ITEMS) return true
  if (method === 'template' || isMenuImage(draft)) return false
  return !isPageSize(itemsPerPage) || items.length > MAX_PAGES * itemsPerPage
}

const isOneOf = (choices: readonly unknown[], value: unknown) => choices.includes(value)
const isOneOfOrAbsent = (choices: readonly unknown[], value: unknown) =>
  value === undefined || choices.includes(value)

function hasValidSettings(draft: CreationDraft): boolean {
  const { refVideos, refAudios, logo, imageModel, videoResolution } = draft
  return (
    refVideos.length <= MAX_REFERENCE_FILES &&
    refAudios.length <= MAX_REFERENCE_FILES &&
    [...refVideos, ...refAudios, ...(logo ? [logo] : [])].every(isWebUrl) &&
    (!videoResolution || isOneOf(VIDEO_RESOLUTIONS, videoResolution)) &&
    (!imageModel || isOneOf(ACCEPTED_IMAGE_MODELS, imageModel)) &&
    isOneOf(CREATION_RATIOS, draft.ratio) &&
    isOneOf(VIDEO_DURATIONS, draft.videoDuration) &&
    isOneOfOrAbsent(OUTPUT_COUNTS, draft.outputCount) &&
    isOneOfOrAbsent(MARKETS, draft.market) &&
    isOneOfOrAbsent(SAFE_INSETS, draft.safeInset) &&
    isGenerationLanguage(draft.language)
  )
}

/** When each rule is broken. */
const rules = {
  unsent: hasUnsentInput,
  referenceRequired: lacksReference,
  briefRequired: isEmptyBrief,
  itemNameRequired: ({ items }) => items.some(({ name }) => isBlank(name)),
  priceRequired: ({ items }) => items.some(isItemPriceMissing),
  pageLimit: hasTooManyPages,
  imageLimit: (draft) =>
    draft.images.length > MAX_IMAGES || referenceImageCount(draft) > MAX_REFERENCE_IMAGES,
  characterUnavailable: ({ characters, template }) =>
    characters.some(({ available }) => !available) || template?.officialCharacterAvailable === false,
  imageNoteRequired: (draft) => imagesMissingNotes(draft).length > 0,
  slotCount: ({ template, items }) => template?.kind === 'layout' && items.length !== template.count,
  invalidSettings: (draft) => !hasValidSettings(draft),
} satisfies Record<string, (draft: CreationDraft) => boolean>

export type CreationRule = keyof typeof rules
export const CREATION_RULES = Object.keys(rules) as readonly CreationRule[]

/** Everything that keeps a draft from being generated, the most pressing first. */
export function creationProblems(draft: CreationDraft): CreationRule[] {
  return CREATION_RULES.filter((rule) => rules[rule](draft))
}

export function firstCreationProblem(draft: CreationDraft): CreationRule | null {
  return creationProblems(draft)[0] ?? null
}

/** What the merchant is to do about it. */
export function creationProblemText(rule: CreationRule): string {
  return t(`creator.${rule}`)
}
