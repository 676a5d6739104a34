import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { t } from '@/core/messages/catalog'
import { contextQueryWithStore } from '@/core/navigation/contextQuery'
import { CREATION_RATIOS } from '@/creation/engine/draft/draftOptions'
import { toDraftTemplate } from '@/creation/engine/draft/draftTemplate'
import { creationRoute } from '@/templates/catalog/creationRoute'
import type { TemplateCatalogItem } from '@/templates/catalog/item'
import type { Studio } from './useStudio'

/** Templates: begun from, which is done on their own page, or taken as the look of what is talked about. */
export function useStudioTemplates({ creator, dialogue, template, view }: Studio) {
  const route = useRoute()
  const router = useRouter()
  const { draft, isLocked } = creator.work
  const { states } = template

  /** The one that is looked at. */
  const previewed = shallowRef<TemplateCatalogItem | null>(null)
  const isLibraryOpen = ref(false)
  const notice = ref('')
  const styles = computed(() => template.catalog.value.filter(({ kind }) => kind === 'image'))
  const isReady = computed(() => previewed.value !== null && states[previewed.value.kind] === 'ready')

  async function launch(item: TemplateCatalogItem, ratio: string): Promise<void> {
    if (isLocked.value || !isReady.value) return
    previewed.value = null
    await nextTick()
    await router.push(creationRoute(item, ratio, contextQueryWithStore(route.query, draft.value.storeId)))
  }

  function takeStyle(item: TemplateCatalogItem, chosen: string): void {
    const ratio = CREATION_RATIOS.find((known) => known === chosen)
    const keepsShape = !creator.editing.isSpecLocked.value || ratio === draft.value.ratio
    if (isLocked.value || !isReady.value || item.kind !== 'image' || !ratio || !keepsShape) return
    notice.value = draft.value.template ? t('creatorFlow.templateChanged') : ''
    Object.assign(draft.value, { template: toDraftTemplate(item), ratio })
    creator.generation.accepted.value = false
    previewed.value = null
    isLibraryOpen.value = false
    dialogue.record(item.name)
    if (dialogue.question.value !== 'style') dialogue.advance()
  }

  function use(item: TemplateCatalogItem, ratio: string): void {
    if (view.value === 'start') void launch(item, ratio)
    else takeStyle(item, ratio)
  }

  function remove(): void {
    draft.value.template = null
    creator.generation.accepted.value = false
    notice.value = ''
    if (!dialogue.question.value) dialogue.advance()
  }
  // A film has no use for the look of a picture.
  watch(
    () => draft.value.outputType,
    (type) => type !== 'image' && draft.value.template && remove(),
    { flush: 'sync' },
  )

  const openLibrary = () => void (isLibraryOpen.value = true)

  return { previewed, isLibraryOpen, notice, styles, isReady, openLibrary, use, remove }
}

export type StudioTemplates = ReturnType<typeof useStudioTemplates>
