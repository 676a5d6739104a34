import { t } from '@/core/messages/catalog'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { expectedImageCount } from '@/creation/engine/draft/outputs'
import { marketLabel } from '@/creation/engine/draft/outputTexts'
import { generationLanguageLabel } from '@/generation/generationLanguages'

/** What a film costs by, and what nobody sees in its picture. */
export const filmParts = ({ videoDuration, generateAudio }: CreationDraft): string[] => [
  t('creator.videoSeconds', { n: videoDuration }),
  t(generateAudio ? 'creatorPanels.audioOn' : 'creatorPanels.audioOff'),
]

/** What the ad will be, as far as that is a setting. */
export function outputSummaryParts(draft: CreationDraft): string[] {
  const { outputType, ratio, market, language, videoResolution } = draft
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
    ...filmParts(draft),
    ...always,
    (videoResolution || '720p').toUpperCase(),
    'MP4',
    t('creatorPanels.countVideo'),
  ]
}
