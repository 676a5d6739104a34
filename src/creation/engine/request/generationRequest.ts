import type { Store } from '@/core/api/stores'
import { DEFAULT_IMAGE_MODEL } from '@/generation/imageModels'
import { laterWishes } from '../dialogue/laterWishes'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemDisplayLines } from '../draft/itemPrices'
import { isMenuImage } from '../draft/outputs'
import { draftHeadline, lines, shownStoreName } from './briefTexts'
import { draftReferenceImages } from './referenceImages'
import { LATER_HOLDS, SETTLED_HOLDS } from './settledHolds'
import { itemPriceFields, marketFields, marketFieldsWithBackdrop, templateFields } from './sharedFields'

/** What the AI is to make of a draft. Whoever sends it adds a `requestId`. */

const isMenu = ({ scene, template }: CreationDraft) => scene === 'menu' || template?.kind === 'menu'

function requestedProduct(item: CreationItem, draft: CreationDraft) {
  return {
    name: item.name,
    description: item.specification,
    category: item.category,
    // The price stands in the lines, as the ad shows it.
    price: 0,
    imageUrl: isMenu(draft) ? item.image : '',
    displayLines: itemDisplayLines(item, draft.currency, draft.language),
    ...(draft.method === 'template' && itemPriceFields(item)),
  }
}

function templateBrief(draft: CreationDraft) {
  return {
    headline: draftHeadline(draft),
    sellingPoints: draft.facts,
    ...marketFieldsWithBackdrop(draft),
  }
}

function filmSettings(draft: CreationDraft) {
  const { ratio, videoResolution, videoDuration, generateAudio, refVideos, refAudios, template } = draft
  return {
    videoModel: 'doubao-seedance-2-0-260128',
    videoRatio: ratio,
    videoResolution: videoResolution || '720p',
    videoDuration,
    generateAudio,
    refVideoUrls: [...refVideos],
    refAudioUrls: [...refAudios],
    ...(template?.kind === 'video' && { videoScriptTemplateId: Number(template.key.split('--')[1]) }),
  }
}

export function buildGenerationRequest(draft: CreationDraft, store: Store | undefined) {
  const { method, template, dialogue, outputType, ratio, language, currency } = draft
  const isTemplate = method === 'template'
  const storeName = shownStoreName(draft, store)
  const priceText = isTemplate ? '' : dialogue?.priceText
  const brief = lines(draftHeadline(draft), draft.facts, priceText, draft.timing)
  const later = laterWishes(draft)
  const earlier = draft.requirements.split('\n').filter((line) => !later.includes(line.trim()))
  const notes = lines(...earlier, template?.script, dialogue?.referenceNotes)
  const references = draftReferenceImages(draft)
  const isPaged = outputType === 'image' && !isTemplate && !isMenuImage(draft)
  return {
    ...(isTemplate ? templateBrief(draft) : marketFields(draft)),
    ...templateFields(draft),
    creationVersion: 2,
    products: draft.items.map((item) => requestedProduct(item, draft)),
    storeName,
    showStoreName: draft.showStoreName !== false,
    style: template?.style || 'auto',
    size: ratio === '9:16' ? 'vertical' : 'horizontal',
    customText: lines(
      ...[brief, draft.style, later.length > 0 && LATER_HOLDS, ...later],
      ...[notes && SETTLED_HOLDS, notes],
    ),
    overlayText: lines(storeName, brief),
    imageUrls: references.map(({ url }) => url),
    imageRoles: references.map(({ role }) => role),
    outputType,
    characterRefs: draft.characters.map(({ source, id }) => ({ source, id })),
    storeLogoUrl: draft.logo,
    generationStyle: isMenu(draft) ? 'menu' : 'free',
    imageModel: draft.imageModel || DEFAULT_IMAGE_MODEL,
    imageSize: ratio,
    imageResolution: '2k',
    ...(outputType === 'video' && filmSettings(draft)),
    itemsPerPage: isPaged ? draft.itemsPerPage : 0,
    showFields: ['name'],
    language,
    currency,
  }
}
