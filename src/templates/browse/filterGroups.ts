import { t } from '@/core/messages/catalog'
import type { TemplateFilters } from '../catalog/filters'
import { TEMPLATE_REGIONS, type TemplateRegion } from '../catalog/region'

/** What the filter panels choose. The region belongs to the whole app, the rest to the tab. */
export type FilterChoices = Pick<TemplateFilters, 'media' | 'orientation' | 'kind' | 'favorites'> & {
  region: TemplateRegion
}

interface FilterGroup {
  id: string
  field: keyof FilterChoices
  /** On the button, while nothing is chosen. */
  label: string
  title: string
  /** The first one is the default. */
  options: readonly { value: FilterChoices[keyof FilterChoices]; label: string }[]
  note?: string
  /** The button never names the choice. */
  isPlain?: true
}

export const FILTER_GROUPS: readonly FilterGroup[] = [
  {
    id: 'media',
    field: 'media',
    label: 'tpl.mediaTrigger',
    title: 'tpl.media',
    options: [
      { value: 'all', label: 'tpl.allFormats' },
      { value: 'image', label: 'tpl.image' },
      { value: 'video', label: 'tpl.video' },
    ],
  },
  {
    id: 'screen',
    field: 'orientation',
    label: 'tpl.screenTrigger',
    title: 'tpl.orientation',
    options: [
      { value: 'all', label: 'tpl.allOrientations' },
      { value: 'vertical', label: 'tpl.vertical' },
      { value: 'horizontal', label: 'tpl.horizontal' },
    ],
  },
  {
    id: 'kind',
    field: 'kind',
    label: 'tpl.kindTrigger',
    title: 'tpl.workflow',
    options: [
      { value: 'all', label: 'tpl.allKinds' },
      { value: 'canvas', label: 'tpl.canvasKind' },
      { value: 'image', label: 'tpl.imageKind' },
      { value: 'menu', label: 'tpl.menuKind' },
      { value: 'video', label: 'tpl.videoKind' },
      { value: 'layout', label: 'tpl.layoutKind' },
    ],
  },
  {
    id: 'region',
    field: 'region',
    label: 'tpl.regionTrigger',
    title: 'tpl.regionGroup',
    options: TEMPLATE_REGIONS.map((value) => ({ value, label: `tpl.region_${value}` })),
    note: 'tpl.regionHint',
  },
  {
    id: 'more',
    field: 'favorites',
    label: 'tpl.moreTrigger',
    title: 'tpl.favoritesGroup',
    options: [
      { value: false, label: 'tpl.allTemplates' },
      { value: true, label: 'tpl.favoritesOnly' },
    ],
    note: 'tpl.industryUnavailable',
    isPlain: true,
  },
]

export type FilterGroupId = (typeof FILTER_GROUPS)[number]['id']

export function isApplied({ field, options }: FilterGroup, choices: FilterChoices): boolean {
  return choices[field] !== options[0]?.value
}

/** What stands on the button: the choice, or what there is to choose. */
export function filterLabel(group: FilterGroup, choices: FilterChoices): string {
  const chosen = group.options.find(({ value }) => value === choices[group.field])
  return t(chosen && isApplied(group, choices) && !group.isPlain ? chosen.label : group.label)
}
