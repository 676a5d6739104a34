import type { CanvasItem, PerOrientation, TemplateCatalogItem } from '@/templates/catalog/item'
import { templateRatioOrientation } from '@/templates/catalog/ratios'
import type { CreationDraft } from './creationDraft'
import { VIDEO_DURATIONS, type CreationRatio, type VideoDuration } from './draftOptions'

/** A canvas is made by hand; the AI fills the others. */
export type AiTemplateItem = Exclude<TemplateCatalogItem, CanvasItem>

/** What a draft keeps of the template that the merchant chose. */
export interface DraftTemplate {
  key: string
  kind: AiTemplateItem['kind']
  name: string
  style: string
  /** Of a layout; 0 for all others. */
  templateId: number
  /** How many items a layout has places for; 0 for all others. */
  count: number
  /** Instructions that drafts of earlier releases brought along. */
  script: string
  revision?: number
  /** Of a menu: the generator looks at the one that fits the ratio. */
  covers?: PerOrientation<string>
  officialCharacterId?: number
  officialCharacterAvailable?: boolean
}

export function toDraftTemplate(item: AiTemplateItem): DraftTemplate {
  const { key, kind, name, officialCharacterId, officialCharacterAvailable } = item
  const layout = kind === 'layout' ? item.layout : null
  return {
    key,
    kind,
    name,
    style: ('styleKey' in item && item.styleKey) || 'auto',
    templateId: layout?.id ?? 0,
    count: layout?.productCount ?? 0,
    script: '',
    ...(kind === 'menu' && { covers: { ...item.covers } }),
    ...(officialCharacterId && { officialCharacterId }),
    ...(officialCharacterAvailable !== undefined && { officialCharacterAvailable }),
  }
}

/** How long the film of a template runs, where it can be made so long; the draft keeps its own length otherwise. */
export function templateVideoDuration(item: TemplateCatalogItem, ratio: string): VideoDuration | undefined {
  const seconds = item.kind === 'video' ? item.durations[templateRatioOrientation(ratio)] : undefined
  return VIDEO_DURATIONS.find((duration) => duration === seconds)
}

/** Turns the ad, and gives its film the length that the template has in that shape. */
export function setRatio(
  draft: Pick<CreationDraft, 'ratio' | 'videoDuration'>,
  ratio: CreationRatio,
  item?: TemplateCatalogItem | null,
): void {
  draft.ratio = ratio
  draft.videoDuration = (item && templateVideoDuration(item, ratio)) ?? draft.videoDuration
}
