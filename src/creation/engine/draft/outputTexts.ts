import { t } from '@/core/messages/catalog'
import type { OutputType } from './creationDraft'
import type { Market } from './draftOptions'

/** What the settings of an ad are called, wherever they are chosen or summed up. */

export function outputTypeLabel(type: OutputType): string {
  return type === 'video' ? t('creator.videoAd') : t('creator.imageAd')
}

export function ratioLabel(ratio: string): string {
  if (ratio === '9:16') return t('creatorFlow.portraitRatio')
  return ratio === '16:9' ? t('creatorFlow.landscapeRatio') : ratio
}

export function marketLabel(market: Market): string {
  return t(`tplForm.market_${market}`)
}
