import type { TemplateCatalogItem } from '@/templates/catalog/item'
import { isCreationRatio, MAIN_RATIOS, type CreationRatio } from './draftOptions'

type Offer = Pick<TemplateCatalogItem, 'ratios'>

const mainRatiosOf = ({ ratios }: Offer): CreationRatio[] =>
  MAIN_RATIOS.filter((ratio) => ratios.includes(ratio))

/** What the merchant can choose from: the shapes of displays, as far as the template has them, and the present one. */
export function availableRatios(current: CreationRatio, item?: Offer | null): CreationRatio[] {
  const main = mainRatiosOf(item ?? { ratios: MAIN_RATIOS })
  const offered = main.length > 0 ? main : (item?.ratios ?? []).filter(isCreationRatio)
  return [...new Set([...offered, current])]
}

/** The ratio asked for, where it is a display's and the template has it, or the one that comes closest. */
export function preferredTemplateRatio(item: Offer, asked: string): string {
  const main = mainRatiosOf(item)
  return main.find((ratio) => ratio === asked) ?? main[0] ?? item.ratios[0] ?? asked
}
