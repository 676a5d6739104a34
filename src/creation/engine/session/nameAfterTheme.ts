import { watch } from 'vue'
import { AD_NAME_MAX } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import type { CreationDraft } from '../draft/creationDraft'
import { ratioSuffixedName } from '../draft/derivation'
import type { CreatorState } from './useCreatorState'

/** What an ad is called that has no name of the merchant's own. */
export const nameAfter = (theme: string) =>
  cutText(trimmed(theme), AD_NAME_MAX).trim() || t('aic.defaultName')

/** The same, and what it is called as another shape of an ad. */
const namesAfter = ({ theme, ratio }: CreationDraft) => [
  nameAfter(theme),
  ratioSuffixedName(nameAfter(theme), ratio),
]

/** An ad that is called after its theme still is when that changes. */
export function followTheme({ draft, draftId }: CreatorState): void {
  // Known from when it was named: a theme that is being typed may read like any name for a moment.
  let way = -1
  watch([draftId, () => draft.value.name], () => (way = namesAfter(draft.value).indexOf(draft.value.name)), {
    immediate: true,
  })
  watch([draftId, () => draft.value.theme], ([id], [earlierId]) => {
    const name = namesAfter(draft.value)[way]
    if (id === earlierId && name) draft.value.name = name
  })
}
