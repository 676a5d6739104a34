import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { itemDisplayLines } from '@/creation/engine/draft/itemPrices'
import { isMenuImage, itemPages } from '@/creation/engine/draft/outputs'

/** How many items the ad shows, and on how many pictures. */
export function itemsTotal(draft: CreationDraft): string {
  const total = draft.items.length
  const pages = itemPages(draft).length
  if (isMenuImage(draft)) return t('creatorFlow.menuSingleImage', { total }, total)
  return joined(
    t('creatorFlow.itemTotal', { n: total }, total),
    t('creatorFlow.pageTotal', { n: pages }, pages),
  )
}

/** The same, with how many fit on one. */
export function itemsSummary(draft: CreationDraft): string {
  const { items, itemsPerPage, outputType, template } = draft
  if (outputType !== 'image' || template?.kind === 'layout' || isMenuImage(draft)) return itemsTotal(draft)
  const pages = itemPages(draft).length
  return t('creatorFlow.pageSummary', { total: items.length, perPage: itemsPerPage, pages })
}

export interface ReviewPage {
  /** Only where there are several. */
  title: string
  items: { key: string; line: string }[]
}

export function reviewPages(draft: CreationDraft): ReviewPage[] {
  const pages = itemPages(draft)
  return pages.map((items, index) => {
    const count = items.length
    return {
      title: pages.length > 1 ? t('creatorFlow.pageItems', { page: index + 1, count }, count) : '',
      items: items.map((item) => ({
        key: item.key,
        line: joined(item.category, ...itemDisplayLines(item, draft.currency, draft.language)),
      })),
    }
  })
}
