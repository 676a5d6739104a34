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
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { isId } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getCanvasTemplate } from '@/templates/catalog/api'
import { buildCanvasWorkSource, type CanvasWorkSource } from '../ad/canvasWorkSource'
import { findDrawingOn, findNewDrawing, type FoundDrawing } from './findDrawing'
import { drawingRecord, isSaved, type Drawing, type KeptDrawing } from './keptDrawing'
import { blankWork, workOfTemplate } from './openedWork'

const silent = { silent: true }
const STORES_WAIT = 5000

function idIn(value: unknown): number {
  const id = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : 0
  return isId(id) ? id : 0
}

type Problem = 'canvasEd.loadFailed' | 'canvasEd.unsupportedWork' | 'canvasEd.templateUnavailable'

export interface OpenedWork {
  work: CanvasWorkSource
  from: Pick<Drawing, 'adId' | 'templateId' | 'versionCount'>
  /** Under which its drawing is kept. Each opening has an id of its own, and an editor that begins anew. */
  drawingId: string
  /** What the merchant has left here unsaved. With this id it opens by itself, else it is offered. */
  unfinished?: KeptDrawing
}

/** What the page's address names: an ad, a template to begin with, or nothing for a blank canvas. */
export function useOpenedWork() {
  const route = useRoute()
  const user = useUserStore()
  const userId = () => user.userInfo?.id
  const context = useContextStore()
  const writeQuery = usePageQuery()
  const begin = latestWins()
  const adId = computed(() => idIn(route.query.adId))
  const templateId = computed(() => (adId.value ? 0 : idIn(route.query.templateId)))
  /** Of a new work; 0 for the app's current store. */
  const storeId = computed(() => idIn(route.query.storeId))

  const opened = shallowRef<OpenedWork | null>(null)
  const problem = ref<Problem | null>(null)
  const canRetry = ref(false)
  /** Of an ad with several, of which the merchant edits one. */
  const pictures = shallowRef<readonly string[]>([])
  const isChoosing = ref(false)
  let ad: Ad | null = null

  function open(work: CanvasWorkSource | null, orElse: Problem): void {
    const versionCount = ad?.versionCount ?? 0
    const from = { adId: adId.value, templateId: templateId.value, versionCount }
    opened.value = work && { work, from, drawingId: newRequestId() }
    problem.value = work ? null : orElse
  }

  /** Goes on with what was drawn here before, or offers it. */
  function recall(found: FoundDrawing | null): void {
    const now = opened.value
    if (!found || !now) return
    const { drawing, isMeant } = found
    if (isSaved(drawing, now.work)) drawingRecord(userId(), drawing.id).remove()
    else opened.value = { ...now, unfinished: drawing, ...(isMeant && { drawingId: drawing.id }) }
  }

  function openPicture(index: number): void {
    if (ad) open(buildCanvasWorkSource(ad, index), 'canvasEd.unsupportedWork')
  }

  async function openAd(isCurrent: () => boolean): Promise<void> {
    const { data } = await getAd(adId.value, silent)
    const found = await findDrawingOn(userId(), data)
    if (!isCurrent()) return
    const { newerId } = found ?? {}
    if (newerId) return void writeQuery((query) => ({ ...query, adId: String(newerId) }))
    ad = data
    pictures.value = readCanvasEditorRecord(ad) ? [] : getCanvasImageSources(ad)
    openPicture(0)
    recall(found)
    isChoosing.value = pictures.value.length > 1 && opened.value?.drawingId !== found?.drawing.id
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
    ad = null
    void context.loadStores(false, silent)
    try {
      if (adId.value) return await openAd(isCurrent)
      if (templateId.value) await openTemplate(isCurrent)
      else open({ ...blankWork(), storeId: storeId.value }, 'canvasEd.loadFailed')
      if (isCurrent()) recall(findNewDrawing(userId(), templateId.value, storeId.value))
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
  watch(userId, load)
  void load()

  return { adId, templateId, savedId, opened, pictures, isChoosing, problem, canRetry, load, openPicture }
}
