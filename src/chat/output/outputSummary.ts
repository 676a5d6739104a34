import { t } from '@/core/messages/catalog'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { expectedImageCount } from '@/creation/engine/draft/outputs'
import { marketLabel } from '@/creation/engine/draft/outputTexts'
import { generationLanguageLabel } from '@/generation/generationLanguages'

/** What the ad will be, as far as that is a setting. */
export function outputSummaryParts(draft: CreationDraft): string[] {
  const { outputType, ratio, market, language, videoResolution, videoDuration, generateAudio } = draft
  const always = [
    ratio,
    market ? marketLabel(market) : t('creatorPanels.marketUnset'),
    generationLanguageLabel(language),
  ]
  if (outputType === 'image') {
    const count = Math.max(1, expectedImageCount(draft))
    return [...always, t('creatorPanels.countImages', { n: count }, count)]
  }
  return [
    t('creator.videoSeconds', { n: videoDuration }),
    t(generateAudio ? 'creatorPanels.audioOn' : 'creatorPanels.audioOff'),
    ...always,
    (videoResolution || '720p').toUpperCase(),
    'MP4',
    t('creatorPanels.countVideo'),
  ]
}
