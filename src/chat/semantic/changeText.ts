import { t } from '@/core/messages/catalog'
import type { SemanticChange } from './semanticPatch'

/** What a proposed change says, before it or after. */
export function changeText({ field, before, after }: SemanticChange, side: 'before' | 'after'): string {
  const value = side === 'before' ? before : after
  if (!value) return t(side === 'before' ? 'creatorSemantic.blank' : 'creatorSemantic.cleared')
  switch (field) {
    case 'scene':
      return t(`creatorFlow.scene_${value}`)
    case 'holidayMode':
      return t(value === 'blessing' ? 'creatorFlow.blessing' : 'creatorFlow.holidayPromotion')
    case 'priceMode':
    case 'assetsChoice':
      return t(`creatorSemantic.values.${value}`)
    case 'timing':
      return value === 'omit' ? t('creatorSemantic.omit') : value
    default:
      return value
  }
}
