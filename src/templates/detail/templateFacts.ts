/*
 * Lists the labelled facts of a template: its orientations, and the material that requirement()
 * chooses by kind. A fact whose value is empty is filtered out at the end.
 */
import { t } from '@/core/messages/catalog'
import type { TemplateCatalogItem } from '../catalog/item'
import { ORIENTATION_NAMES } from '../catalog/keys'
import { itemOrientations } from '../catalog/ratios'

/** What a merchant must have at hand to use the template. */
function requirement(item: TemplateCatalogItem): string {
  switch (item.kind) {
    case 'layout': {
      const n = item.layout.productCount
      // The count is passed twice, to be written and to choose the wording: 1 gives 'Select 1
      // product', 4 gives the plural with its hint.
      return t('tpl.reqLayoutProducts', { n }, n)
    }
    case 'canvas': {
      const n = item.productSlotCount
      return n > 0 ? t('tpl.reqCanvasProducts', { n }, n) : t('tpl.reqCanvasFree')
    }
    case 'menu':
      return t('tpl.reqMenu')
    case 'image':
    case 'video':
      // Only an explicit false asks for a single product; absent capabilities count as flexible.
      return t(item.capabilities?.multipleProducts === false ? 'tpl.reqSingleProduct' : 'tpl.reqFlexible')
  }
}

export function templateFacts(item: TemplateCatalogItem): { label: string; value: string }[] {
  const [first, second] = itemOrientations(item)
  return [
    {
      label: t('tpl.supportedOrientations'),
      value: second ? t('tpl.orientationBoth') : first ? t(ORIENTATION_NAMES[first]) : '',
    },
    { label: t('tpl.materialRequirement'), value: requirement(item) },
  ].filter(({ value }) => value)
}
