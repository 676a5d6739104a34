/*
 * Turns a template's kind and media into a cost text and a note through a chain of early returns:
 * canvas, then accounts without prices, then images. What is left is charged by the second.
 */
import { formatPoints } from '@/billing/points'
import type { PointsPrices } from '@/billing/records'
import { t } from '@/core/messages/catalog'
import type { TemplateCatalogItem } from '../catalog/item'

interface CreationCost {
  value: string
  note: string
}

const EXAMPLE_SECONDS = 5

/** What an ad from this template costs. Without prices the account has a quota of images and video seconds. */
export function creationCost(
  { kind, media }: Pick<TemplateCatalogItem, 'kind' | 'media'>,
  prices: PointsPrices | null,
): CreationCost {
  // Stands before the check of prices, so a canvas is free with or without them.
  if (kind === 'canvas') return { value: t('tpl.costFreeCanvas'), note: t('tpl.costFreeCanvasNote') }
  if (!prices) return { value: t(media === 'video' ? 'tpl.costVideo' : 'tpl.costImage'), note: '' }
  const member = t('tpl.costMemberNote')
  if (media === 'image') {
    return { value: t('tpl.costImagePoints', { n: formatPoints(prices.image) }), note: member }
  }
  const perSecond = { n: formatPoints(prices.video720p), k: formatPoints(prices.video1080p) }
  // At 1200 points a second for 720p, the example reads 5 * 1200 = 6,000.
  const example = t('tpl.costVideoExample', { m: formatPoints(EXAMPLE_SECONDS * prices.video720p) })
  return { value: t('tpl.costVideoPoints', perSecond), note: `${example} · ${member}` }
}
