/*
 * Finds one template in the catalog by its key and sums up in one state whether feedback can be
 * tied to it. The state follows the list of the template's kind, then whether the item is in it,
 * then a mark set from outside.
 */
import { computed, ref, type ComputedRef } from 'vue'
import type { TemplateCatalogItem } from '@/templates/catalog/item'
import { TEMPLATE_KINDS } from '@/templates/catalog/keys'
import { useTemplateCatalog } from '@/templates/catalog/useTemplateCatalog'

/** "unavailable" once the list is there and does not have it, or the service said so. */
export type TemplateRefState = 'loading' | 'error' | 'unavailable' | 'ready'

export interface LinkedTemplate {
  item: ComputedRef<TemplateCatalogItem | undefined>
  state: ComputedRef<TemplateRefState>
  retry: () => Promise<void>
  markUnavailable: () => void
}

/** The template that feedback is about. */
export function useLinkedTemplate(key: string): LinkedTemplate {
  const { items, states, refresh } = useTemplateCatalog()
  const isRetrying = ref(false)
  const isMarked = ref(false)

  // The part before "--" names the list to wait for. A key of no known kind counts as "ready",
  // finds no item and so ends as "unavailable" without waiting.
  const source = computed(() => {
    const kind = TEMPLATE_KINDS.find((known) => key.startsWith(`${known}--`))
    return kind ? states[kind] : 'ready'
  })
  const item = computed(() =>
    source.value === 'ready' ? items.value.find((known) => known.key === key) : undefined,
  )

  return {
    item,
    state: computed(() => {
      // Comes first, so that a retry shows as loading whatever the list says meanwhile.
      if (isRetrying.value) return 'loading'
      if (source.value !== 'ready') return source.value
      return item.value && !isMarked.value ? 'ready' : 'unavailable'
    }),
    async retry() {
      if (isRetrying.value) return
      isRetrying.value = true
      await refresh()
      // Lifts an earlier mark, so that the refreshed list decides again.
      isMarked.value = false
      isRetrying.value = false
    },
    markUnavailable: () => void (isMarked.value = true),
  }
}
