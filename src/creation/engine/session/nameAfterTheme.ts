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

const wayOf = (draft: CreationDraft) => namesAfter(draft).indexOf(draft.name)
export const isNamedAfterTheme = (draft: CreationDraft) => wayOf(draft) >= 0

/** The name that came with one draft, for another one that may have a theme of its own. */
export const nameFrom = (named: CreationDraft, draft: CreationDraft) =>
  namesAfter(draft)[wayOf(named)] ?? named.name

/** An ad that is called after its theme still is when that changes. */
export function followTheme({ draft }: CreatorState): void {
  // Known from when it was named: a theme that is being typed may read like any name for a moment.
  let way = -1
  const options = { immediate: true, flush: 'sync' } as const
  watch(
    () => draft.value.name,
    () => (way = wayOf(draft.value)),
    options,
  )
  watch(
    () => draft.value.theme,
    () => (draft.value.name = namesAfter(draft.value)[way] ?? draft.value.name),
    options,
  )
}
