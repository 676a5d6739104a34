import { computed, ref, shallowRef, watch } from 'vue'
import { useRoute } from 'vue-router'
import { getCanvasImageSources } from '@/ads/canvas/canvasPictures'
import { readCanvasEditorRecord } from '@/ads/canvas/canvasRecord'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { within } from '@/core/async/within'
import { errorCode } from '@/core/http/errors'
import { currentLocale } from '@/core/messages/catalog'
import { isId } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getCanvasTemplate } from '@/templates/catalog/api'
import { buildCanvasWorkSource, type CanvasWorkSource } from '../ad/canvasWorkSource'
import { blankWork, workOfTemplate } from './openedWork'

const silent = { silent: true }
const STORES_WAIT = 5000

function idIn(value: unknown): number {
  const id = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : 0
  return isId(id) ? id : 0
}

type Problem = 'canvasEd.loadFailed' | 'canvasEd.unsupportedWork' | 'canvasEd.templateUnavailable'

/** What the page's address names: an ad, a template to begin with, or nothing for a blank canvas. */
export function useOpenedWork() {
  const route = useRoute()
  const user = useUserStore()
  const context = useContextStore()
  const begin = latestWins()
  const adId = computed(() => idIn(route.query.adId))
  const templateId = computed(() => (adId.value ? 0 : idIn(route.query.templateId)))
  /** Of a new work; 0 for the app's current store. */
  const storeId = computed(() => idIn(route.query.storeId))

  /** Each opening has a number of its own, and an editor that begins anew. */
  const opened = shallowRef<{ work: CanvasWorkSource; number: number } | null>(null)
  const problem = ref<Problem | null>(null)
  const canRetry = ref(false)
  /** Of an ad with several, of which the merchant edits one. */
  const pictures = shallowRef<readonly string[]>([])
  const isChoosing = ref(false)
  let ad: Ad | null = null
  let number = 0

  function open(work: CanvasWorkSource | null, orElse: Problem): void {
    opened.value = work && { work, number: ++number }
    problem.value = work ? null : orElse
  }

  function openPicture(index: number): void {
    if (ad) open(buildCanvasWorkSource(ad, index), 'canvasEd.unsupportedWork')
  }

  async function openAd(isCurrent: () => boolean): Promise<void> {
    const { data } = await getAd(adId.value, silent)
    if (!isCurrent()) return
    ad = data
    pictures.value = readCanvasEditorRecord(ad) ? [] : getCanvasImageSources(ad)
    isChoosing.value = pictures.value.length > 1
    openPicture(0)
  }

  async function openTemplate(isCurrent: () => boolean): Promise<void> {
    // Its places for the store's name and logo are filled from the start, unless the list is too long in coming.
    const [{ data }] = await Promise.all([
      getCanvasTemplate(templateId.value, silent),
      within(STORES_WAIT, context.loadStores(false, silent)).catch(() => {}),
    ])
    if (!isCurrent()) return
    const store = context.stores.find(({ id }) => id === storeId.value) ?? context.currentStore
    const work = workOfTemplate(data, currentLocale(), store)
    open(work && { ...work, storeId: storeId.value }, 'canvasEd.templateUnavailable')
  }

  async function load(): Promise<void> {
    const isCurrent = begin()
    opened.value = problem.value = null
    canRetry.value = false
    isChoosing.value = false
    void context.loadStores(false, silent)
    try {
      if (adId.value) await openAd(isCurrent)
      else if (templateId.value) await openTemplate(isCurrent)
      else open({ ...blankWork(), storeId: storeId.value }, 'canvasEd.loadFailed')
    } catch (error) {
      if (!isCurrent()) return
      const isGone = errorCode(error) === 404
      problem.value = isGone && templateId.value ? 'canvasEd.templateUnavailable' : 'canvasEd.loadFailed'
      canRetry.value = !isGone
    }
  }

  /** A save gave the work that is open another address. */
  const savedId = ref(0)
  watch([adId, templateId], () => (adId.value && adId.value === savedId.value) || void load())
  watch(() => user.userInfo?.id, load)
  void load()

  return { adId, templateId, savedId, opened, pictures, isChoosing, problem, canRetry, load, openPicture }
}
