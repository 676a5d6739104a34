import type { CreationDraft } from './creationDraft'
import type { CreationItem } from './creationItem'
import { MAX_ITEMS_PER_PAGE, OUTPUT_COUNTS, type CreationRatio, type VideoResolution } from './draftOptions'

/** What a draft becomes: how many pictures, with which items on each, or how large a film. */

/** A menu shows everything in one picture. */
export function isMenuImage({
  outputType,
  scene,
  template,
}: Pick<CreationDraft, 'outputType' | 'scene' | 'template'>): boolean {
  return outputType === 'image' && (scene === 'menu' || template?.kind === 'menu')
}

export function isPageSize(itemsPerPage: number): boolean {
  return Number.isInteger(itemsPerPage) && itemsPerPage >= 1 && itemsPerPage <= MAX_ITEMS_PER_PAGE
}

/** The items of each picture. None at all while the merchant has yet to say how many fit on one. */
export function itemPages(draft: CreationDraft): CreationItem[][] {
  const { outputType, method, template, items, itemsPerPage } = draft
  const isWhole =
    outputType !== 'image' || method === 'template' || template?.kind === 'layout' || isMenuImage(draft)
  if (isWhole) return [items]
  if (!isPageSize(itemsPerPage)) return []
  const count = Math.max(1, Math.ceil(items.length / itemsPerPage))
  return Array.from({ length: count }, (_, page) =>
    items.slice(page * itemsPerPage, (page + 1) * itemsPerPage),
  )
}

export function isPagedDraft(draft: CreationDraft): boolean {
  return draft.outputType === 'image' && draft.method !== 'template' && itemPages(draft).length > 1
}

/** How many variants the merchant gets to choose from. */
export function draftOutputCount(draft: CreationDraft): number {
  if (draft.outputType === 'video' || draft.method === 'template' || isPagedDraft(draft)) return 1
  return OUTPUT_COUNTS.find((count) => count === Number(draft.outputCount)) ?? 1
}

/** The pictures that one generation makes and the plan pays for; 0 for a film. */
export function expectedImageCount(draft: CreationDraft): number {
  if (draft.outputType === 'video') return 0
  return isPagedDraft(draft) ? itemPages(draft).length : draftOutputCount(draft)
}

const CROWDED_TEMPLATE_LIMIT = 6

/** More products than such a picture shows well. */
export function isCrowdedTemplate(draft: CreationDraft, productCount: number): boolean {
  const { method, template, outputType } = draft
  const isPicture = method === 'template' && template?.kind === 'image' && outputType === 'image'
  return isPicture && productCount > CROWDED_TEMPLATE_LIMIT
}

/** The frame of a film; its pixels are only known for the two shapes of displays. */
export function videoOutputSize({ videoResolution, ratio }: CreationDraft): {
  resolution: VideoResolution
  pixels: string
} {
  const resolution = videoResolution || '720p'
  const [short, long] = resolution === '1080p' ? [1080, 1920] : [720, 1280]
  const frames: Partial<Record<CreationRatio, string>> = {
    '9:16': `${short} × ${long}`,
    '16:9': `${long} × ${short}`,
  }
  return { resolution, pixels: frames[ratio] ?? '' }
}
