import { ref, watch } from 'vue'
import { showToast } from 'vant'
import { CANVAS_SIZES, type CanvasDoc } from '@/ads/canvas/canvasDoc'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import { versionChoice } from '@/ads/newer/versionChoice'
import type { Ad } from '@/core/api/adRecord'
import { createAd, getAd, listAds } from '@/core/api/ads'
import { PAGE_SIZE } from '@/core/api/readPages'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { sendOnce } from '@/core/async/sendOnce'
import { within } from '@/core/async/within'
import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode, isRefused } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { stableStringify } from '@/core/stableStringify'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { useContextStore } from '@/core/stores/context'
import { trimmed } from '@/core/text/trimmed'
import { ratioSuffixedName } from '@/creation/engine/draft/derivation'
import {
  buildCanvasAdPayload,
  listLocalImageSources,
  resolveSaveLineage,
  type Predecessor,
} from '../ad/canvasAdPayload'
import type { CanvasController } from '../scene/canvasController'
import { unansweredSave, type CanvasSavePending } from './pendingSave'
import type { Canvas } from './useCanvas'
import type { OpenedWork } from './useOpenedWork'
import type { WorkDetails } from './useWorkDetails'

const silent = { silent: true }
/** Who only changes the name can be faster than all that draws. */
const STAGE_WAIT = 15_000

/** Its message is for the merchant. */
class SaveProblem extends Error {}

/** Makes a new version of the work, with a picture of its canvas. An ad that stands is never changed. */
export function useSaving(
  { work, drawingId }: Pick<OpenedWork, 'work' | 'drawingId'>,
  { controller }: Canvas,
  details: WorkDetails,
  pending: StoredRecord<CanvasSavePending>,
  openNewer: (newer: Ad) => void,
) {
  const context = useContextStore()
  const isHere = latestWins()()
  const isSameUser = sameUser()
  const isSaving = ref(false)
  const opened: Predecessor = { ...work, orientation: work.doc.orientation }
  let before = opened
  /** The opened ad stays beside what was saved. */
  const isOwnWork = ref(false)

  const creation = sendOnce({
    record: unansweredSave(pending),
    send: async ({ payload }) => (await createAd(payload, silent)).data.id,
    async find({ payload, renderedUrl }) {
      const newest = { page: 1, pageSize: PAGE_SIZE, storeId: payload.storeId || undefined }
      const { data } = await listAds(newest, silent)
      // Each save has a picture of its own.
      return data.list.find(({ coverUrl }) => coverUrl === renderedUrl)?.id ?? null
    },
    refusesAlike: true,
    isRefusal: isRefused,
  })

  function follow(adId: number, { payload }: CanvasSavePending): void {
    const { creationUpload, canvasEditor } = payload.contentData
    const { orientation } = canvasEditor.doc
    before = {
      parentAdId: adId,
      revision: creationUpload.revision + 1,
      storeId: payload.storeId,
      orientation,
    }
  }

  const choose = versionChoice({ hasChanges: true })
  /** False when the merchant goes on with a version that somebody has saved meanwhile, or decides nothing. */
  async function isStillWanted(followedId: number): Promise<boolean> {
    const chosen = followedId ? await choose(followedId) : 'own'
    if (chosen && chosen !== 'own') {
      // Nobody leaves while something is being saved.
      isSaving.value = false
      openNewer(chosen)
    }
    return chosen === 'own'
  }

  function assignPending(drawing: string): void {
    const sent = pending.read()
    if (sent) pending.write({ ...sent, drawingId: drawing })
  }

  /** What was sent before the merchant changed something more: it stands and is followed, or it no longer comes. */
  async function settleEarlier(earlier: CanvasSavePending): Promise<void> {
    // It was another ad.
    if (earlier.drawingId !== drawingId) return creation.settle()
    let { createdAdId } = earlier
    if (!createdAdId) {
      const known = await creation.ask()
      const outcome = known.kind === 'unknown' ? await creation.submit(earlier) : known
      if (outcome.kind === 'unknown') throw outcome.error
      if (outcome.kind === 'done') createdAdId = outcome.answer
    }
    creation.settle()
    if (createdAdId) follow(createdAdId, earlier)
  }

  function contentOf(doc: CanvasDoc) {
    const typed = trimmed(details.name.value) || t('canvasEd.title')
    const storeId = details.storeId.value
    const { lineage, isCrossStoreCopy, isTurned } = resolveSaveLineage(before, storeId, doc.orientation)
    const isNamedAlike = isTurned && typed === work.workName
    const name = isNamedAlike ? ratioSuffixedName(typed, CANVAS_SIZES[doc.orientation].ratio) : typed
    const content = { name, storeId, ...lineage, doc }
    // After a reload, the document reads so.
    const docFingerprint = stableStringify({ ...content, doc: normalizeCanvasDoc(doc) })
    return { content, docFingerprint, isCrossStoreCopy }
  }

  async function begin({
    content,
    docFingerprint,
  }: ReturnType<typeof contentOf>): Promise<CanvasSavePending> {
    const png = await controller.value?.exportPng().catch(() => null)
    if (!png) throw new SaveProblem(t('canvasEd.exportFailed'))
    const file = new File([png.blob], `canvas-${Date.now()}.png`, { type: 'image/png' })
    const { data } = await uploadImage(file, silent)
    // Else it would become an ad of whoever signed in meanwhile.
    if (!isSameUser()) throw new Error('signed out')
    const requestId = newRequestId()
    const payload = buildCanvasAdPayload({ ...work, ...content, renderedUrl: data.url, requestId })
    return { docFingerprint, drawingId, requestId, renderedUrl: data.url, payload }
  }

  /** The answer does not say whether the store is gone, or the ad that this one would follow. */
  async function findMissing(storeId: number): Promise<void> {
    const stores = await context.loadStores(true, silent)
    if (context.storesError) return
    if (storeId && !stores.some(({ id }) => id === storeId)) {
      // Else the app's current store would take its place.
      details.chooseStore(storeId)
      throw new SaveProblem(t('prod.storeUnavailable'))
    }
    // The next try begins a new ad.
    before = { ...before, parentAdId: 0, revision: 1 }
  }

  async function create(fresh: CanvasSavePending): Promise<number> {
    const outcome = await creation.submit(fresh)
    if (outcome.kind === 'refused' && errorCode(outcome.error) === 404)
      await findMissing(fresh.payload.storeId)
    if (outcome.kind !== 'done') throw outcome.error
    pending.write({ ...fresh, createdAdId: outcome.answer })
    return outcome.answer
  }

  async function readBack(adId: number, { renderedUrl }: CanvasSavePending): Promise<void> {
    try {
      const { data } = await getAd(adId, silent)
      if (data.id !== adId || data.coverUrl !== renderedUrl) throw new Error('kept otherwise than sent')
    } catch (error) {
      // It is gone, and can be saved anew.
      if (errorCode(error) === 404) pending.remove()
      throw error
    }
  }

  function toldOf({ content, isCrossStoreCopy }: ReturnType<typeof contentOf>) {
    if (isCrossStoreCopy) return 'canvasEd.savedCopy'
    return work.sourceAdId && !content.parentAdId ? 'canvasEd.savedNew' : 'canvasEd.saved'
  }

  async function run(doc: CanvasDoc): Promise<number> {
    if (listLocalImageSources(doc).length) throw new SaveProblem(t('canvasEd.uploadFailed'))
    const earlier = pending.read()
    if (earlier && earlier.docFingerprint !== contentOf(doc).docFingerprint) await settleEarlier(earlier)
    const wanted = contentOf(doc)
    assignPending(drawingId)
    const repeated = pending.read()
    if (!repeated && !(await isStillWanted(wanted.content.parentAdId))) return 0
    const sent = repeated ?? (await begin(wanted))
    const adId = sent.createdAdId ?? (await create(sent))
    await readBack(adId, sent)
    pending.remove()
    follow(adId, sent)
    if (isHere()) {
      controller.value?.markSaved()
      details.markSaved()
      isOwnWork.value = !wanted.content.parentAdId
      showToast(t(toldOf(wanted)))
    }
    return adId
  }

  function stage(): Promise<CanvasController> {
    const opened = controller.value
    if (opened) return Promise.resolve(opened)
    return new Promise((resolve) => watch(controller, (now) => now && resolve(now), { once: true }))
  }

  /** The new version's id, or 0 where there is none. */
  async function save(): Promise<number> {
    if (isSaving.value) return 0
    isSaving.value = true
    try {
      return await run((await within(STAGE_WAIT, stage())).getDoc())
    } catch (error) {
      // What was sent may have arrived.
      const message = pending.read()
        ? t('common.unconfirmed')
        : clientErrorText(error, t('canvasEd.saveFailed'))
      if (isHere()) showToast(error instanceof SaveProblem ? error.message : message)
      return 0
    } finally {
      isSaving.value = false
    }
  }

  /** What is drawn next is an ad of its own. After Undo, what was sent is sent again as it was. */
  function beginAnother(): void {
    before = opened
    assignPending('')
  }

  return { isSaving, isOwnWork, save, beginAnother }
}
