import { computed, watch } from 'vue'
import { uploadImage } from '@/core/api/upload'
import { checkImageType, imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import type { CreationDraft } from '../draft/creationDraft'
import { MAX_IMAGES, MAX_REFERENCE_IMAGES } from '../draft/draftOptions'
import { draftReferenceImages } from '../request/referenceImages'
import { canReturnPhotos, returnPhotos } from '../rules/productPhotos'
import type { CreatorState } from './useCreatorState'

/** Changes to a draft that mean more than one of its fields. */
export function useEditing(state: CreatorState) {
  const { draft, adId, media, step, problem, accepted, isEmpty, isBusy, isLocked } = state
  const context = useContextStore()
  /** A saved version keeps its shape and medium: another one is an ad of its own. */
  const isSpecLocked = computed(
    () => adId.value > 0 && draft.value.parentAdId > 0 && media.value.length === 0,
  )

  function chooseMode(mode: CreationDraft['mode']): boolean {
    if (isLocked.value) return false
    const outputType = mode === 'video' ? 'video' : 'image'
    if (isSpecLocked.value && outputType !== draft.value.outputType) {
      problem.value = t('creatorFlow.specLockedHint')
      return false
    }
    Object.assign(draft.value, { mode, outputType })
    accepted.value = false
    step.value = 'materials'
    return true
  }

  /** From a generation without a result. */
  function backToBrief(): boolean {
    if (!isEmpty.value || isBusy.value) return false
    isEmpty.value = false
    state.hasGoneBack.value = true
    accepted.value = false
    problem.value = ''
    step.value = 'review'
    return true
  }

  /** Products and logo are the store's own. */
  function selectStore(storeId: number): void {
    if (isLocked.value || storeId === draft.value.storeId) return
    Object.assign(draft.value, { storeId, products: [], items: [], logo: '' })
    accepted.value = false
    if (storeId) context.selectStore(storeId)
  }

  const hasRoom = () => draftReferenceImages(draft.value).length < MAX_REFERENCE_IMAGES

  /** Why a picture cannot be taken; empty when it can. */
  function whyNot(file: File, asReference: boolean): string {
    if (checkImageType(file)) return t('creatorFlow.imageTypeInvalid')
    const { images, reference } = draft.value
    const fits = asReference ? reference || hasRoom() : images.length < MAX_IMAGES && hasRoom()
    return fits ? '' : t('aic.imageLimit')
  }

  async function send(file: File, asReference: boolean): Promise<string> {
    const prepared = await prepareImageFile(file)
    if (!prepared.ok) return t(imageProblemKey(prepared.problem))
    const { data } = await uploadImage(prepared.file, { silent: true })
    if (!data?.url) throw new Error('uploaded without an address')
    const { images } = draft.value
    if (asReference) draft.value.reference = data.url
    else if (!images.includes(data.url)) images.push(data.url)
    return ''
  }

  /** Up to the first file that will not do. The picture that a remix is made after is always a single one. */
  async function upload(files: readonly File[], asReference = false): Promise<void> {
    if (isLocked.value) return
    await state.run('uploading', async () => {
      try {
        for (const file of asReference ? files.slice(0, 1) : files) {
          problem.value = whyNot(file, asReference) || (await send(file, asReference))
          if (problem.value) return
        }
      } catch {
        problem.value = t('aic.uploadFailed')
      }
    })
  }

  watch(
    () => !isLocked.value && media.value.length === 0 && canReturnPhotos(draft.value),
    (isRoom) => isRoom && returnPhotos(draft.value),
  )

  return { isSpecLocked, chooseMode, backToBrief, selectStore, upload, fillIn: state.fillIn }
}
