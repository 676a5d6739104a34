import type { TemplateCatalogItem } from '@/templates/catalog/item'
import { MAIN_RATIOS } from './draftOptions'

type Offer = Pick<TemplateCatalogItem, 'ratios'>

const mainRatiosOf = ({ ratios }: Offer): string[] => MAIN_RATIOS.filter((ratio) => ratios.includes(ratio))

/** What the merchant can choose from: the shapes of displays, as far as the template has them, and the present one. */
export function availableRatios(current: string, item?: Offer | null): string[] {
  const main = mainRatiosOf(item ?? { ratios: MAIN_RATIOS })
  const offered = main.length > 0 ? main : [...(item?.ratios ?? [])]
  return [...new Set([...offered, current])]
}

/** The ratio asked for, where it is a display's and the template has it, or the one that comes closest. */
export function preferredTemplateRatio(item: Offer, asked: string): string {
  const main = mainRatiosOf(item)
  return main.find((ratio) => ratio === asked) ?? main[0] ?? item.ratios[0] ?? asked
}
