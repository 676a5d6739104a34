/*
 * Picks the first few image styles and video templates that can hang at 9:16, and keeps both lists
 * loaded for the home page. A visit loads what has no rows yet, and a change of comebacks reloads
 * what ended in an error. A change of locale, currency or region reloads both at once, or on the
 * next visit if the page is away. The computed lists follow the rows of the two sources.
 */
import { computed, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { onVisit } from '@/core/async/onVisit'
import { getCurrency } from '@/core/format/money'
import { currentLocale, t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { styleCatalogItems, videoCatalogItems } from '@/templates/catalog/items'
import { getTemplateRegion } from '@/templates/catalog/region'
import { openTemplateSources } from '@/templates/catalog/sources'
import { IMAGE_STYLES, mergeStyleTemplates } from '@/templates/catalog/styles'

/** How an ad made from here hangs; a template that cannot do that is not recommended. */
export const RATIO = '9:16'
const POSTERS = 6
const FILMS = 2
/**
 * Indexed by retries, so the waits are 2, 5 and 15 seconds. At retries = 3 the entry is undefined
 * and no timer is set until a visit resets the count.
 */
const RETRY_AFTER = [2000, 5000, 15_000]

/** The first styles and films that the templates' catalog shows too. */
export function useRecommended() {
  const user = useUserStore()
  const { image, video } = openTemplateSources()
  const beginStyles = latestWins()
  const beginFilms = latestWins()
  let isOutdated = false
  let retries = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancelRetry = () => clearTimeout(timer)

  async function loadStyles(): Promise<void> {
    cancelRetry()
    const isCurrent = beginStyles()
    await image.load(isCurrent)
    const pause = RETRY_AFTER[retries]
    // A superseded load must set no timer, because it would overwrite the handle that cancelRetry
    // needs.
    if (!isCurrent() || !isThere() || image.rows.value || pause === undefined) return
    timer = setTimeout(() => {
      retries++
      if (user.token) void loadStyles()
    }, pause)
  }
  const loadFilms = () => video.load(beginFilms())

  const isThere = onVisit(() => {
    retries = 0
    if (isOutdated || !image.rows.value) void loadStyles()
    if (isOutdated || !video.rows.value) void loadFilms()
    isOutdated = false
  }, cancelRetry)
  watch(comebacks, () => {
    if (!isThere()) return
    if (image.state.value === 'error') void loadStyles()
    if (video.state.value === 'error') void loadFilms()
  })
  watch([currentLocale, getCurrency, getTemplateRegion], () => {
    // Away from the page this only leaves a mark, which makes the next visit reload even lists
    // that have rows.
    isOutdated = !isThere()
    if (isOutdated) return
    void loadStyles()
    void loadFilms()
  })

  return {
    styles: computed(() => {
      const rows = image.rows.value
      // Until rows arrive the built-in styles fill the list, and areStylesKnown tells the two
      // cases apart.
      const known = rows ? mergeStyleTemplates('image', IMAGE_STYLES, rows, currentLocale()) : IMAGE_STYLES
      return styleCatalogItems('image', known, t)
        .filter(({ styleKey, ratios }) => styleKey !== 'auto' && ratios.includes(RATIO))
        .slice(0, POSTERS)
    }),
    areStylesKnown: computed(() => image.rows.value !== null),
    films: computed(() =>
      videoCatalogItems(video.rows.value ?? [], currentLocale())
        .filter(({ ratios }) => ratios.includes(RATIO))
        .slice(0, FILMS),
    ),
    /** What once arrived stands, also when a later load fails. */
    filmsState: computed(() => (video.rows.value ? 'ready' : video.state.value)),
    loadFilms,
  }
}
