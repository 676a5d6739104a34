import type { Store } from '@/core/api/stores'
import { plainCopy } from '@/core/records'
import { DEFAULT_IMAGE_MODEL } from '@/generation/imageModels'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { itemDisplayLines } from '../draft/itemPrices'
import { draftHeadline, lines, shownStoreName } from './briefTexts'
import { marketFieldsWithBackdrop, shownPrice, templateFields } from './sharedFields'

/** What an ad is saved with. */
export type AdPayload = ReturnType<typeof buildAdPayload>

export function draftContentData(draft: CreationDraft) {
  const { storeId, outputType } = draft
  return { storeId, outputType, creation: plainCopy(draft) }
}

/** An item in its place of a layout. */
function templateSlot(item: CreationItem, { currency, language }: CreationDraft) {
  return {
    productId: item.productId ?? 0,
    imageIndex: 0,
    showFields: ['name'],
    snapshot: {
      name: item.name,
      imageUrl: item.image,
      displayLines: itemDisplayLines(item, currency, language),
      ...shownPrice(item),
    },
  }
}

/** What the service puts a layout together from. */
function adTemplateData(draft: CreationDraft, store: Store | undefined) {
  const { storeId, language, currency, imageFit, logo } = draft
  return {
    version: 2,
    slots: draft.items.map((item) => templateSlot(item, draft)),
    style: draft.template?.style ?? 'auto',
    topLabel: lines(shownStoreName(draft, store), draftHeadline(draft)),
    bottomText: lines(draft.facts, draft.timing),
    showLogo: Boolean(logo),
    logoUrl: logo,
    storeId,
    language,
    currency,
    imageFit,
    genMode: 'ai_compose',
    imageModel: draft.imageModel || DEFAULT_IMAGE_MODEL,
    imageResolution: '2k',
    characterRefs: plainCopy(draft.characters),
    ...marketFieldsWithBackdrop(draft),
  }
}

export function buildAdPayload(draft: CreationDraft, store: Store | undefined) {
  const { name, storeId, method, template, ratio } = draft
  const isLayout = template?.kind === 'layout'
  return {
    name: name.trim(),
    storeId,
    adType: method === 'template' && isLayout ? 'template_image' : 'classic',
    aspectRatio: ratio,
    ...templateFields(draft),
    contentData: draftContentData(draft),
    ...(isLayout && { templateId: template.templateId, templateData: adTemplateData(draft, store) }),
  }
}
