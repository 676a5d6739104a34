import type { CreationDraft } from '../engine/draft/creationDraft'
import {
  templateVideoDuration,
  toDraftTemplate,
  type AiTemplateItem,
  type DraftTemplate,
} from '../engine/draft/draftTemplate'

/** What another template has changed, for the merchant to read. */
export interface TemplateApplyReport {
  /** The one that it took the place of. */
  previous: DraftTemplate | null
  mediaChanged: boolean
  durationChanged: boolean
}

/** Products, copy and pictures stay; shape, medium and length are the template's. */
export function applyTemplateToDraft(
  draft: CreationDraft,
  item: AiTemplateItem,
  ratio: string,
  { keepScene = false } = {},
): TemplateApplyReport {
  const { template: previous, outputType, videoDuration } = draft
  const { kind, media } = item
  Object.assign(draft, {
    template: toDraftTemplate(item),
    method: 'template',
    ratio,
    outputType: media,
    mode: media,
    videoDuration: templateVideoDuration(item, ratio) ?? videoDuration,
  })
  if (kind === 'menu') draft.scene = 'menu'
  else if (!keepScene) draft.scene = 'product'
  return {
    previous,
    mediaChanged: media !== outputType,
    durationChanged: draft.videoDuration !== videoDuration,
  }
}
