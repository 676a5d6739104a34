import { t } from '@/core/messages/catalog'
import type { CreationDraft, OutputType } from '../engine/draft/creationDraft'
import { derivationKind, isMediaDerivation } from '../engine/draft/derivation'
import { ratioLabel } from '../engine/draft/outputTexts'

const mediumLabel = (type: OutputType) => t(type === 'video' ? 'creator.video' : 'creator.image')

/** Says what a result is another form of; nothing for an idea of its own. */
export function derivedText(draft: CreationDraft): string {
  const { derivedFrom: origin, outputType } = draft
  if (!origin) return ''
  if (!isMediaDerivation(origin, draft))
    return t('creatorFlow.derivedFrom', { size: ratioLabel(origin.ratio) })
  const original = mediumLabel(origin.outputType)
  return t('creatorFlow.derivedFromMedia', { media: mediumLabel(outputType), original })
}

/** The way back from a draft to the ad that it was begun from. `otherwise` names it where that is just an older version. */
export function keepPreviousText(draft: CreationDraft, otherwise: string): string {
  const kind = derivationKind(draft)
  if (kind === 'media') return t('creatorFlow.keepOriginalVersion')
  return kind === 'size' ? t('creatorFlow.keepOriginalSize') : otherwise
}
