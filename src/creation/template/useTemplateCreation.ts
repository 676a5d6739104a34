import { computed, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { within } from '@/core/async/within'
import { asText } from '@/core/records'
import { useTemplateCatalog } from '@/templates/catalog/useTemplateCatalog'
import { useUnlistedStyle } from '@/templates/catalog/useUnlistedStyle'
import { derivableRatios } from '../engine/draft/derivation'
import type { CreationRatio } from '../engine/draft/draftOptions'
import { templateVideoDuration, type AiTemplateItem } from '../engine/draft/draftTemplate'
import { preferredTemplateRatio } from '../engine/draft/templateRatios'
import { firstCreationProblem } from '../engine/rules/creationRules'
import type { Creator } from '../engine/session/useCreatorDraft'
import { applyTemplateToDraft, type TemplateApplyReport } from './applyTemplate'
import { useProductLines } from './useProductLines'
import { useStorePriceCheck } from './useStorePriceCheck'
import { useTemplateCharacter } from './useTemplateCharacter'

/** How long the merchant waits in front of their confirmation, in milliseconds. */
const PATIENCE = 5000

interface TemplateOptions {
  /** The template that the address names is not to be taken by itself. */
  touched?: () => boolean
  beforeApply?: (item: AiTemplateItem) => void
  /** What the ad is for was the merchant's own choice. */
  keepScene?: () => boolean
  afterApply?: (item: AiTemplateItem, report: TemplateApplyReport) => void
  onProductsChange?: () => void
  /** Whether the store's prices are to be looked up just now. They always are before the merchant confirms. */
  checkProducts?: () => boolean
  afterDerive?: () => void
  /** The page has a reason of its own not to generate. */
  blocked?: () => boolean
}

/** What a template adds to the work on a draft, in its form as in the chat. */
export function useTemplateCreation(creator: Creator, options: TemplateOptions = {}) {
  const { draft, adId, media, isLocked } = creator.work
  const { accepted } = creator.generation
  // The address names other pages, too, by the time that this one goes.
  const { key: askedKey, ratio: askedRatio } = useRoute().query

  /** The merchant is asked whether the pictures may be used. */
  const rightsOpen = ref(false)
  const catalog = useTemplateCatalog()
  const { items, states } = catalog
  const templateKey = computed(() => draft.value.template?.key ?? asText(askedKey))
  const unlisted = useUnlistedStyle(catalog, () => templateKey.value)
  const currentTemplate = computed(
    () =>
      items.value.find(
        (item): item is AiTemplateItem => item.kind !== 'canvas' && item.key === templateKey.value,
      ) ??
      unlisted.style.value ??
      undefined,
  )
  const isReady = (item?: AiTemplateItem) => item !== undefined && states[item.kind] === 'ready'
  const templateReady = computed(() => isReady(currentTemplate.value))
  const templatePath = computed(() => draft.value.method === 'template')

  const templateCharacter = useTemplateCharacter(creator, () => templateReady.value)
  const { pending, failed, unavailable } = templateCharacter
  const templateUnavailable = computed(
    () => templatePath.value && (!templateReady.value || unavailable.value || failed.value),
  )

  function applyTemplate(item: AiTemplateItem, ratio: string): boolean {
    if (isLocked.value || media.value.length > 0 || !isReady(item)) return false
    options.beforeApply?.(item)
    const report = applyTemplateToDraft(draft.value, item, ratio, { keepScene: options.keepScene?.() })
    accepted.value = false
    options.afterApply?.(item, report)
    return true
  }

  const firstTemplate = computed(() => {
    const isOpen = !isLocked.value && !adId.value && !draft.value.template && !options.touched?.()
    return isOpen && templateReady.value ? currentTemplate.value : undefined
  })
  watch(
    firstTemplate,
    (item) => {
      const ratio = item && preferredTemplateRatio(item, asText(askedRatio))
      if (ratio) creator.editing.fillIn(() => applyTemplate(item, ratio))
    },
    { immediate: true },
  )

  // The generator looks at a menu's cover, and the service may have drawn a new one since.
  const menuCovers = computed(() => {
    const isOpen = !isLocked.value && media.value.length === 0 && draft.value.template && templateReady.value
    return isOpen && currentTemplate.value?.kind === 'menu' ? currentTemplate.value.covers : null
  })
  watch(
    menuCovers,
    (covers) => {
      if (!covers) return
      creator.editing.fillIn(({ template }) => {
        if (template) template.covers = { ...covers }
      })
    },
    { immediate: true },
  )

  const deriveSizes = computed(() => {
    const { ratio, template } = draft.value
    if (!template) return derivableRatios(ratio)
    return templateReady.value ? derivableRatios(ratio, currentTemplate.value?.ratios) : []
  })
  function deriveSize(ratio: CreationRatio): boolean {
    const item = currentTemplate.value
    const isBegun = creator.versions.derive(ratio, item && templateVideoDuration(item, ratio))
    if (isBegun) options.afterDerive?.()
    return isBegun
  }

  const problem = computed(() => firstCreationProblem(draft.value))
  const isHeldUp = computed(
    () => isLocked.value || templateUnavailable.value || pending.value || Boolean(options.blocked?.()),
  )
  const canGenerate = computed(() => !isHeldUp.value && !problem.value)
  async function generate(): Promise<void> {
    if (!isHeldUp.value) await creator.generation.generate()
  }
  async function requestGenerate(): Promise<void> {
    if (!templatePath.value) await generate()
    else if (canGenerate.value) rightsOpen.value = true
  }
  async function confirmRights(): Promise<void> {
    if (canGenerate.value) {
      accepted.value = true
      // The service may take minutes, and only the page below can be left meanwhile.
      await within(PATIENCE, generate()).catch(() => {})
    }
    rightsOpen.value = false
  }

  return {
    catalog: items,
    states,
    catalogLoading: catalog.loading,
    catalogFailed: catalog.failed,
    refreshCatalog: () => Promise.all([catalog.refresh(), unlisted.refresh()]),
    sceneNames: catalog.sceneNames,
    currentTemplate,
    templateReady,
    templatePath,
    templateLoading: computed(() => {
      const { template } = draft.value
      if (unlisted.state.value === 'loading') return true
      return template ? states[template.kind] === 'loading' : catalog.loading.value
    }),
    /** The service no longer has the draft's template. */
    templateRemoved: computed(() => {
      const { template } = draft.value
      const isKnown = currentTemplate.value || unlisted.state.value !== 'missing'
      return template !== null && states[template.kind] === 'ready' && !isKnown
    }),
    templateUnavailable,
    templateCharacter,
    applyTemplate,
    ...useProductLines(creator, options.onProductsChange),
    ...useStorePriceCheck(creator, () => rightsOpen.value || Boolean(options.checkProducts?.())),
    deriveSizes,
    deriveSize,
    problem,
    canGenerate,
    rightsOpen,
    generate,
    requestGenerate,
    confirmRights,
  }
}

export type TemplateCreation = ReturnType<typeof useTemplateCreation>
