import { watch, type Ref } from 'vue'
import { t } from '@/core/messages/catalog'
import { listed } from '@/core/text/joined'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { CreationItem } from '@/creation/engine/draft/creationItem'

/** Copy that the app offers, made of what the draft has already. */

export const greetingFor = (theme: string) => theme.trim() && t('creatorFlow.blessingSuggestion', { theme })

export const itemNames = (items: readonly CreationItem[]) =>
  items
    .map(({ name, specification }) => listed(name, specification))
    .filter(Boolean)
    .join('\n')

/** It goes along with what it was made of, until the merchant writes something else. */
export function followSources(draft: Ref<CreationDraft>): void {
  watch(
    () => [itemNames(draft.value.items), draft.value.theme] as const,
    ([names, theme], [formerNames, formerTheme]) => {
      const { facts } = draft.value
      if (!facts) return
      if (facts === formerNames) draft.value.facts = names
      else if (facts === greetingFor(formerTheme)) draft.value.facts = greetingFor(theme)
    },
  )
}
