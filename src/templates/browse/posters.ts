import { t } from '@/core/messages/catalog'
import type { TemplateFilters } from '../catalog/filters'
import type { TemplateCatalogItem } from '../catalog/item'
import { ORIENTATION_NAMES, type TemplateOrientation } from '../catalog/keys'
import { packPosters } from '../catalog/posterPacking'
import { itemOrientations, pickItemRatio } from '../catalog/ratios'

/** A template in one of its orientations. */
export interface TemplatePoster {
  key: string
  item: TemplateCatalogItem
  orientation: TemplateOrientation
  ratio: string
}

export function postersOf(
  items: readonly TemplateCatalogItem[],
  wanted: TemplateFilters['orientation'],
): TemplatePoster[] {
  const posters = items.flatMap((item) =>
    itemOrientations(item)
      .filter((orientation) => wanted === 'all' || wanted === orientation)
      .map((orientation) => ({
        key: `${item.key}:${orientation}`,
        item,
        orientation,
        ratio: pickItemRatio(item, orientation),
      })),
  )
  return packPosters(posters, ({ orientation }) => (orientation === 'horizontal' ? 'landscape' : 'portrait'))
}

/** The line under a poster's name. */
export function posterMeta({ item, orientation }: TemplatePoster, sceneNames: readonly string[]): string {
  if (item.kind !== 'layout') return sceneNames.join(' · ')
  return `${t(ORIENTATION_NAMES[orientation])} · ${item.ratios.join(' / ')}`
}
