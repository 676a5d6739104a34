import { AD_NAME_MAX } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import type { CreationDraft } from './creationDraft'
import { ratioSuffixedName } from './derivation'

// The ad may have got its name while the app spoke another language.
const defaultNames = import.meta.glob<string>('../session/messages/aic/*.json', {
  import: 'defaultName',
  eager: true,
})
export const isDefaultName = (name: string) => Object.values(defaultNames).includes(name.trim())

/** What an ad is called that has no name of the merchant's own. */
export function nameByTheme({ theme, ratio, derivedFrom }: CreationDraft): string {
  const name = cutText(trimmed(theme), AD_NAME_MAX).trim() || t('aic.defaultName')
  return derivedFrom && derivedFrom.ratio !== ratio ? ratioSuffixedName(name, ratio) : name
}

/** The name that the merchant gave it; else none, so that it is called after its theme once more. */
export function ownName(draft: CreationDraft): string {
  const isNameless = !trimmed(draft.theme) && isDefaultName(draft.name)
  return isNameless || draft.name === nameByTheme(draft) ? '' : draft.name
}
