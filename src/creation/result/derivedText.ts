import { t } from '@/core/messages/catalog'
import type { CreationDraft, OutputType } from '../engine/draft/creationDraft'
import { isMediaDerivation } from '../engine/draft/derivation'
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
