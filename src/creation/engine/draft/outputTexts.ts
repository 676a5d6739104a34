import { ratioOrientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { generationLanguageLabel } from '@/generation/generationLanguages'
import type { CreationDraft, OutputType } from './creationDraft'
import type { Market } from './draftOptions'
import { expectedImageCount, videoOutputSize } from './outputs'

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

/** Nothing for a square. */
export function orientationLabel(ratio: string): string {
  const orientation = ratioOrientation(ratio)
  return orientation && t(orientation === 'portrait' ? 'creatorFlow.portrait' : 'creatorFlow.landscape')
}

/** "1080p (1080 × 1920)", as far as the pixels are known. */
export function videoSizeLabel(draft: CreationDraft): string {
  const size = videoOutputSize(draft)
  return size.pixels ? t('creatorFlow.resolutionPixels', size) : size.resolution
}

/** "10 seconds · 16:9 · 1080p (1920 × 1080) · With audio" */
export function filmText(draft: CreationDraft): string {
  return joined(
    t('creator.videoSeconds', { n: draft.videoDuration }),
    draft.ratio,
    videoSizeLabel(draft),
    t(draft.generateAudio ? 'tplForm.withAudio' : 'tplForm.silent'),
  )
}

/** What is paid for: "Image ad · Portrait 9:16 · 繁體中文", or a film with its length and sound. */
export function outputText(draft: CreationDraft): string {
  const { outputType, ratio, language, videoDuration, generateAudio } = draft
  const count = expectedImageCount(draft)
  return joined(
    outputTypeLabel(outputType),
    count > 1 && t('creatorPanels.countImages', { n: count }, count),
    outputType === 'video' && t('creator.videoSeconds', { n: videoDuration }),
    outputType === 'video' && t(generateAudio ? 'creatorPanels.audioOn' : 'creatorPanels.audioOff'),
    ratioLabel(ratio),
    generationLanguageLabel(language),
  )
}
