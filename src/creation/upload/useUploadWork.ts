import { computed, ref, watch } from 'vue'
import { versionChoice } from '@/ads/newer/versionChoice'
import { AD_NAME_MAX, type Ad } from '@/core/api/adRecord'
import { createAd, getAd, listAds } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { sendOnce } from '@/core/async/sendOnce'
import { within } from '@/core/async/within'
import { errorCode, isRefused, serviceErrorText } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { useContextStore } from '@/core/stores/context'
import { trimmed } from '@/core/text/trimmed'
import { useChosenStore } from '@/stores/useChosenStore'
import { fileBaseName } from './pickedMedia'
import { isSavedAsSent, uploadAdBody, type UploadWork } from './uploadAd'
import { isUploaded, sentDraft, type UploadDraftRecord } from './uploadDraft'
import { readUpload } from './uploadRecord'
import { useUploadMedia } from './useUploadMedia'

const silent = { silent: true }
/** The merchant waits no longer to hear what became of a work. */
const PATIENCE = 8000

export type UploadWorkState = ReturnType<typeof useUploadWork>

/** What a merchant makes of a picked file, until it stands as an ad of a store. */
export function useUploadWork(
  draft: StoredRecord<UploadDraftRecord>,
  wantedStoreId = 0,
  openNewer: (newer: Ad) => void = () => {},
) {
  const isHere = latestWins()()
  const kept = draft.read()

  const { media, localUrl, progress, take, upload, stop } = useUploadMedia(kept?.media ?? null)
  const name = ref(kept?.name ?? '')
  /** The name that nobody typed. */
  let filledName = ''
  let replacedName = ''
  const lineage = ref({ parentAdId: kept?.parentAdId ?? 0, revision: kept?.revision ?? 1 })
  const isVersion = () => lineage.value.parentAdId > 0
  const chosenStoreId = useChosenStore(kept?.storeId ?? wantedStoreId, isVersion)
  /** Where the work stands, or may stand already. */
  const takenStoreId = ref(kept?.storeId ?? 0)
  const isStoreFixed = ref(false)

  const phase = ref<'resting' | 'reading' | 'uploading' | 'saving'>('resting')
  const isBusy = computed(() => phase.value !== 'resting')
  const creation = sendOnce({
    record: sentDraft(draft),
    async send(work) {
      const { data } = await createAd(uploadAdBody(work), silent)
      return data.id
    },
    async find({ storeId, media }) {
      const newest = { page: 1, pageSize: 100, storeId: storeId || undefined }
      const { data } = await within(PATIENCE, listAds(newest, silent))
      // No other upload has the same address.
      return data.list.find((ad) => readUpload(ad)?.media.url === media.url)?.id ?? null
    },
    hasNoId: true,
    refusesAlike: true,
    isRefusal: isRefused,
  })
  const adId = ref(kept?.adId ?? 0)
  const isSaved = ref(false)
  /** The service may have the work already: until that is clear, only the same can be sent again. */
  const isSent = computed(() => creation.open.value !== null || adId.value > 0)
  const isLocked = computed(() => isBusy.value || isSent.value)

  const problem = ref(isSent.value ? t('creatorFlow.uploadSaveFailed') : '')
  /** A pick went wrong, and what stood there before still does. */
  const hasKeptMedia = ref(false)

  const storeId = computed({
    get: () => (isSent.value || isStoreFixed.value ? takenStoreId : chosenStoreId).value,
    set: (id) => void (chosenStoreId.value = id),
  })
  const canSave = computed(() => media.value !== null && (storeId.value > 0 || isVersion()) && !isBusy.value)

  /** What was typed outlives the page, and what was uploaded. */
  function keep(): void {
    if (isSent.value || isSaved.value) return
    const uploaded = media.value && isUploaded(media.value) ? media.value : null
    const isTyped = trimmed(name.value) && ![filledName, replacedName].includes(name.value)
    const work = { name: name.value, storeId: chosenStoreId.value, media: uploaded, ...lineage.value }
    if (isTyped || uploaded) draft.write({ ...work, adId: 0 })
    else draft.remove()
  }
  watch([name, chosenStoreId, media], keep)

  function begin(next: 'reading' | 'uploading'): void {
    phase.value = next
    problem.value = ''
    hasKeptMedia.value = false
  }

  async function pick(file: File): Promise<void> {
    if (isLocked.value || isSaved.value) return
    begin('reading')
    const wrong = await take(file)
    phase.value = 'resting'
    if (wrong) {
      problem.value = t(wrong)
      hasKeptMedia.value = media.value !== null
    } else if (!trimmed(name.value) || name.value === filledName) {
      filledName = name.value = fileBaseName(file, AD_NAME_MAX)
    }
  }

  /** As long as the merchant is asked whether to give up, no ad is asked for. */
  let isGivenUp = Promise.resolve(false)
  async function giveUp(ask: () => Promise<boolean>): Promise<boolean> {
    isGivenUp = ask()
    if (!(await isGivenUp)) return false
    stop()
    draft.remove()
    return true
  }

  const choose = versionChoice({ hasChanges: true })
  /** False when the merchant goes on with a version that somebody has saved meanwhile, or decides nothing. */
  async function isStillWanted(): Promise<boolean> {
    if (!isVersion() || isSent.value) return true
    const chosen = await choose(lineage.value.parentAdId)
    if (chosen && chosen !== 'own' && isHere()) openNewer(chosen)
    return chosen === 'own'
  }

  async function save(): Promise<void> {
    if (!canSave.value || isSaved.value) return
    begin('uploading')
    isGivenUp = Promise.resolve(false)
    try {
      await upload()
      if (await isGivenUp) return void (phase.value = 'resting')
      phase.value = 'saving'
      if (!(await isStillWanted())) return void (phase.value = 'resting')
      const work = isHere() && finalWork()
      if (!work) return
      if (!adId.value) await create(work)
      if (!isHere()) return
      const { data } = await getAd(adId.value, silent)
      if (!isHere()) return
      if (data.id !== adId.value || !isSavedAsSent(data, work)) throw new Error('kept otherwise than sent')
      finish()
    } catch (error) {
      // A colleague may have deleted the store.
      if (errorCode(error) === 404) await useContextStore().loadStores(true, silent)
      const isStoreGone = takenStoreId.value > 0 && !storeId.value
      if (!(await isGivenUp)) problem.value = isStoreGone ? t('prod.storeUnavailable') : saveProblem(error)
    }
    phase.value = 'resting'
  }

  /** As it is sent, it stands in the form: it must be the same when it is sent again. */
  function finalWork(): UploadWork | null {
    if (!media.value) return null
    if (!trimmed(name.value)) filledName = name.value = t('creatorFlow.uploadDefaultName')
    name.value = trimmed(name.value)
    chosenStoreId.value = takenStoreId.value = storeId.value
    return { name: name.value, storeId: storeId.value, media: media.value, ...lineage.value }
  }

  async function create(work: UploadWork): Promise<void> {
    const outcome = await creation.submit({ ...work, adId: 0 })
    if (outcome.kind !== 'done') throw outcome.error
    adId.value = outcome.answer
    draft.write({ ...work, adId: adId.value })
  }

  function saveProblem(error: unknown): string {
    const reason = isSent.value ? '' : serviceErrorText(error).replace(/[.!。！]+$/, '')
    return reason ? t('creatorFlow.uploadSaveFailedReason', { reason }) : t('creatorFlow.uploadSaveFailed')
  }

  function finish(): void {
    isSaved.value = true
    draft.remove()
  }

  /** Shows an upload that stands already. False for any other work. */
  function show(work: Ad): boolean {
    const record = readUpload(work)
    if (!record) return false
    media.value = record.media
    name.value = work.name
    takenStoreId.value = work.storeId ?? 0
    isStoreFixed.value = true
    adId.value = work.id
    problem.value = ''
    finish()
    return true
  }

  /** Makes what is saved next a new version of this upload. False for any other work. */
  function replace(work: Ad): boolean {
    if (work.adType !== 'upload') return false
    isStoreFixed.value = Boolean(work.storeId)
    if (isSent.value) return true
    lineage.value = { parentAdId: work.id, revision: (readUpload(work)?.revision ?? 1) + 1 }
    replacedName = work.name
    if (!kept) name.value = work.name
    takenStoreId.value = work.storeId ?? 0
    return true
  }

  return {
    picked: { media, localUrl, progress },
    details: { name, storeId, isStoreFixed },
    saving: { phase, isBusy, isSent, isLocked, canSave, isSaved, adId, problem, hasKeptMedia },
    pick,
    save,
    show,
    replace,
    giveUp,
    forget: draft.remove,
  }
}
