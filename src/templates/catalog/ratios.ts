/*
 * Sorts aspect ratios into the two orientations, picks one ratio for a template and turns it into
 * a pixel label. The ratios of an item are judged by templateRatioOrientation, and lists of
 * orientations come out vertical first, as ORIENTATIONS has them, whatever the order of the input.
 */
import type { TemplateCatalogItem } from './item'
import { ORIENTATIONS, type TemplateOrientation } from './keys'

export const DEFAULT_RATIOS = { vertical: '9:16', horizontal: '16:9' } as const satisfies Record<
  TemplateOrientation,
  string
>

export function templateRatioOrientation(ratio: string): TemplateOrientation {
  // Any other text counts as horizontal, "1:1" too.
  return ratio === '9:16' || ratio === '3:4' ? 'vertical' : 'horizontal'
}

/** What a service row offers; a row that names nothing offers both. */
export function offeredOrientations(list: readonly string[] | null | undefined): TemplateOrientation[] {
  // An empty list is not a missing one: it offers nothing.
  return ORIENTATIONS.filter((orientation) => !list || list.includes(orientation))
}

export function itemOrientations({ ratios }: Pick<TemplateCatalogItem, 'ratios'>): TemplateOrientation[] {
  return ORIENTATIONS.filter((orientation) =>
    ratios.some((ratio) => templateRatioOrientation(ratio) === orientation),
  )
}

/** The first ratio of that orientation, else the first one. */
export function pickItemRatio(
  { ratios }: Pick<TemplateCatalogItem, 'ratios'>,
  orientation: TemplateOrientation | 'all' = 'all',
): string {
  const wanted = ratios.find(
    (ratio) => orientation === 'all' || templateRatioOrientation(ratio) === orientation,
  )
  // An item without ratios gives an empty text, for which ratioPixelLabel is empty as well.
  return wanted ?? ratios[0] ?? ''
}

const LONGER_SIDE = 1920

/** "1080 × 1920" for "9:16"; empty for what is no ratio. */
export function ratioPixelLabel(ratio: string): string {
  const [width = 0, height = 0] = ratio.split(':').map(Number)
  // Written as a negation so that NaN, from a text such as "auto", ends here too.
  if (!(width > 0 && height > 0)) return ''
  // For "3:4" the scale is 1920 / 4 = 480, which makes "1440 × 1920".
  const scale = LONGER_SIDE / Math.max(width, height)
  return `${Math.round(width * scale)} × ${Math.round(height * scale)}`
}
