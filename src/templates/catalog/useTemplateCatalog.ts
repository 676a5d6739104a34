/*
 * Gathers five lists of the service, and the scenes that label them, into one reactive catalog of
 * cards for a screen. A visit, a change of user, language, currency or region, or a comeback after
 * a failure starts `refresh`, which loads all sources side by side. Their rows flow through one
 * computed per kind into `items`, with the names of scenes added as search words where a kind has
 * scenes. Each source fails by itself, and image and menu styles fall back to the app's own
 * tables.
 */
import { computed, reactive, shallowRef, watch, type ComputedRef } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { onVisit } from '@/core/async/onVisit'
import { getCurrency } from '@/core/format/money'
import { currentLocale, t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { listTemplateScenes } from './api'
import type { StyleItem, TemplateCatalogItem } from './item'
import { canvasCatalogItems, layoutCatalogItems, styleCatalogItems, videoCatalogItems } from './items'
import { TEMPLATE_KINDS, type TemplateKind } from './keys'
import { getTemplateRegion } from './region'
import { everyName, type StyleTemplate, type TemplateScene } from './rows'
import { FALLBACK_SCENES, scenesOf, type Scene } from './scenes'
import { inEveryLanguage, loadSearchWords } from './searchWords'
import { openTemplateSources, type SourceState, type TemplateSource } from './sources'
import { IMAGE_STYLES, MENU_STYLES, mergeStyleTemplates, styleIdOf, type StyleEntry } from './styles'

export interface TemplateCatalog {
  items: ComputedRef<readonly TemplateCatalogItem[]>
  states: Readonly<Record<TemplateKind, SourceState>>
  /**
   * True while at least one kind is loading without a ready list; reloading a ready one does not
   * count.
   */
  loading: ComputedRef<boolean>
  /** The kinds whose newest load failed; what an earlier one brought still stands. */
  failed: ComputedRef<readonly TemplateKind[]>
  /** Ends when all kinds have answered or failed; never rejects. */
  refresh: () => Promise<void>
  scenes: ComputedRef<readonly Scene[]>
  /** The labels of a template's scenes. */
  sceneNames: (item: TemplateCatalogItem) => string[]
}

/** All templates of the service for the screen that calls this, loaded anew each time it is shown. */
export function useTemplateCatalog(): TemplateCatalog {
  const user = useUserStore()
  const sources = openTemplateSources()
  const { image, menu, video, layout, canvas } = sources
  // `reactive` unwraps the refs, so `states.image` reads as a plain value and still follows its
  // source.
  const states = reactive({
    image: image.state,
    menu: menu.state,
    video: video.state,
    layout: layout.state,
    canvas: canvas.state,
  })
  const sceneRows = shallowRef<readonly TemplateScene[] | null>(null)

  const begin = latestWins()

  async function refresh(): Promise<void> {
    // One check for the whole round: the scenes and all five sources drop their answers together
    // once it no longer holds.
    const isCurrent = begin()
    // Not awaited, so slow or failing scenes never hold up `refresh`.
    listTemplateScenes({ silent: true }).then(
      (rows) => {
        if (isCurrent()) sceneRows.value = rows
      },
      () => {}, // The scenes that are known already do.
    )
    // Cannot reject on a failed request, since `load` turns that into the state "error".
    await Promise.all(TEMPLATE_KINDS.map((kind) => sources[kind].load(isCurrent)))
    // Not awaited either; names in the other languages join the search when they arrive, and later
    // rounds skip the fetch once it has succeeded.
    void loadSearchWords()
  }

  const isThere = onVisit(() => void refresh(), begin)
  watch(
    [() => user.userInfo?.id, currentLocale, getCurrency, getTemplateRegion] as const,
    ([userId], [userBefore]) => {
      // Only another user empties the lists at once, even on a hidden screen. After a change of
      // language, currency or region the old cards stand until the new answer.
      if (userId !== userBefore) for (const kind of TEMPLATE_KINDS) sources[kind].forget()
      // A hidden screen leaves the loading to its next visit.
      if (isThere()) void refresh()
    },
  )

  const failed = computed(() => TEMPLATE_KINDS.filter((kind) => states[kind] === 'error'))
  // Loads every kind again and not just the failed ones; the ready ones keep their cards and state
  // meanwhile.
  watch(comebacks, () => isThere() && failed.value.length && refresh())

  const scenes = computed<Scene[]>(() => {
    // An empty list from the service is an answer too and leaves no scenes; the fallback is for
    // null alone.
    if (sceneRows.value) return scenesOf(sceneRows.value, currentLocale())
    return FALLBACK_SCENES.map((key) => ({
      key,
      label: t(`tpl.scene_${key}`),
      names: inEveryLanguage(`tpl.scene_${key}`),
    }))
  })
  const scenesByKey = computed(() => new Map(scenes.value.map((scene) => [scene.key, scene])))
  // Keys that no known scene has are skipped, because `flatMap` flattens the empty list away.
  const scenesOfItem = (item: TemplateCatalogItem) =>
    item.scenes.flatMap((key) => scenesByKey.value.get(key) ?? [])

  /** The search finds a template by the names of its scenes too. */
  function withSceneWords<Item extends TemplateCatalogItem>(items: readonly Item[]): Item[] {
    // Items are copied rather than changed, and one without scene words is passed on as it is.
    return items.map((item) => {
      const words = scenesOfItem(item).flatMap(({ names }) => names)
      return words.length ? { ...item, aliases: [...(item.aliases ?? []), ...words] } : item
    })
  }

  function styleItems(
    kind: StyleItem['kind'],
    table: readonly StyleEntry[],
    { rows, state }: TemplateSource<StyleTemplate>,
  ): StyleItem[] {
    const known = rows.value
    // Before the first answer there are no cards, so that the app's table does not show briefly
    // and then give way. Only a failure without earlier rows brings the table.
    if (!known && state.value !== 'error') return []
    const styles = known ? mergeStyleTemplates(kind, table, known, currentLocale(), { partial: true }) : table
    // Keyed by `styleIdOf` so that the automatic menu style is found under its empty id. A style
    // without a row takes its names from the app's messages.
    const namesById = new Map((known ?? []).map((row) => [styleIdOf(row), everyName(row)]))
    return styleCatalogItems(
      kind,
      styles,
      t,
      ({ id, labelKey }) => namesById.get(id) ?? (labelKey ? inEveryLanguage(labelKey) : []),
    )
  }

  // A computed for each kind, so that a list that arrives leaves the cards of the others alone.
  const imageItems = computed(() => withSceneWords(styleItems('image', IMAGE_STYLES, image)))
  const menuItems = computed(() => withSceneWords(styleItems('menu', MENU_STYLES, menu)))
  const videoItems = computed(() =>
    withSceneWords(videoCatalogItems(video.rows.value ?? [], currentLocale())),
  )
  const layoutName = (n: number) => t('tpl.layoutName', { n }, n)
  // Layout rows list no scenes, so no scene words are added here.
  const layoutItems = computed(() =>
    layoutCatalogItems(layout.rows.value ?? [], layoutName, (n) => inEveryLanguage('tpl.layoutName', { n })),
  )
  const canvasItems = computed(() =>
    withSceneWords(canvasCatalogItems(canvas.rows.value ?? [], currentLocale())),
  )

  // The cards stand in this order, canvases first and layouts last, which is not the order of
  // TEMPLATE_KINDS.
  return {
    items: computed(() => [
      ...canvasItems.value,
      ...imageItems.value,
      ...menuItems.value,
      ...videoItems.value,
      ...layoutItems.value,
    ]),
    states,
    loading: computed(() => TEMPLATE_KINDS.some((kind) => states[kind] === 'loading')),
    failed,
    refresh,
    scenes,
    sceneNames: (item) => scenesOfItem(item).map(({ label }) => label),
  }
}
