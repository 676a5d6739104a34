import { plainCopy } from '@/core/records'
import { clearBrand } from '../engine/draft/brand'
import type { CreationDraft } from '../engine/draft/creationDraft'
import type { AiTemplateItem } from '../engine/draft/draftTemplate'
import { newDraft } from '../engine/draft/newDraft'
import { preferredTemplateRatio } from '../engine/draft/templateRatios'
import { applyTemplateToDraft } from './applyTemplate'

/** The same template, with nothing in it. Without its entry in the catalog, what the draft knows of it must do. */
export function restartedDraft(draft: CreationDraft, item: AiTemplateItem | undefined, askedRatio: string) {
  const next = newDraft('template', draft.storeId)
  clearBrand(next)
  if (item) applyTemplateToDraft(next, item, preferredTemplateRatio(item, askedRatio))
  else if (draft.template) {
    const { template, ratio, outputType, mode, videoDuration, scene } = plainCopy(draft)
    Object.assign(next, { template, ratio, outputType, mode, videoDuration })
    next.scene = scene === 'menu' ? 'menu' : 'product'
  }
  return next
}
