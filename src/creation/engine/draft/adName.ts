import { AD_NAME_MAX } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import type { CreationDraft } from './creationDraft'
import { ratioSuffixedName } from './derivation'

/** What an ad is called that has no name of the merchant's own. */
export function nameByTheme({ theme, ratio, derivedFrom }: CreationDraft): string {
  const name = cutText(trimmed(theme), AD_NAME_MAX).trim() || t('aic.defaultName')
  return derivedFrom && derivedFrom.ratio !== ratio ? ratioSuffixedName(name, ratio) : name
}

/** The name that the merchant gave it; else none, so that it is called after its theme once more. */
export const ownName = (draft: CreationDraft) => (draft.name === nameByTheme(draft) ? '' : draft.name)
