import { onScopeDispose, ref, watch } from 'vue'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { serviceErrorText } from '@/core/http/errors'
import { imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { draftWith, type PendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { hasRoomForImage, hasRoomForLogo, withImage, withLogo } from './materialEdits'

interface Host {
  draft: () => CreationDraft
  materials: () => PendingMaterials
  take: (materials: PendingMaterials) => void
  /** What becomes of the pictures, for who has closed the sheet; empty for nothing to say. */
  tell: (status: string) => void
}

const failedLine = ({ name }: File, reason: string) =>
  t('creatorPanels.failedLine', { name: name || t('creator.image'), reason })

/** Uploads pictures and logos one by one. Each is among the materials as soon as it is there. */
export function useMaterialUploads({ draft, materials, take, tell }: Host) {
  const user = useUserStore()
  const begin = latestWins()
  const isUploading = ref(false)
  const isLogoComing = ref(false)
  const logoProblem = ref('')
  let sending = new AbortController()

  function stop(): void {
    begin()
    sending.abort()
    if (isUploading.value) tell('')
    isUploading.value = false
    isLogoComing.value = false
  }
  watch([draft, () => user.userInfo?.id], stop, { flush: 'sync' })
  onScopeDispose(() => sending.abort())

  /** The reason why a file was not taken; empty when it was, or when nobody waits for it any more. */
  async function add(file: File, isLogo: boolean, isCurrent: () => boolean): Promise<string> {
    const hasRoom = isLogo ? hasRoomForLogo : hasRoomForImage
    if (!hasRoom(draft(), materials())) return t('creatorPanels.limitReached')
    const prepared = await prepareImageFile(file, { anyImage: true })
    if (!isCurrent()) return ''
    if (!prepared.ok) return t(imageProblemKey(prepared.problem))
    try {
      const { data } = await uploadImage(prepared.file, { silent: true, signal: sending.signal })
      if (!isCurrent()) return ''
      if (isLogo) take(withLogo(draft(), materials(), data.url))
      else if (draftWith(draft(), materials()).images.includes(data.url)) return t('creatorPanels.duplicate')
      else take(withImage(materials(), data.url))
      return ''
    } catch (error) {
      return serviceErrorText(error).replace(/[.!。！]+$/, '') || t('creatorPanels.uploadFailed')
    }
  }

  /** The lines about what failed; null when nobody waits any more. */
  async function upload(files: readonly File[], isLogo: boolean): Promise<string[] | null> {
    const isCurrent = begin()
    sending = new AbortController()
    isUploading.value = true
    const failures: string[] = []
    for (const file of files) {
      const reason = await add(file, isLogo, isCurrent)
      if (!isCurrent()) return null
      if (reason) failures.push(failedLine(file, reason))
    }
    isUploading.value = false
    return failures
  }

  async function addImages(files: readonly File[]): Promise<void> {
    tell(t('creatorPanels.processing'))
    const failures = await upload(files, false)
    if (!failures) return
    const n = files.length - failures.length
    tell([...(n > 0 ? [t('creatorPanels.imagesAdded', { n }, n)] : []), ...failures].join('\n'))
  }

  async function addLogo(file: File): Promise<void> {
    logoProblem.value = ''
    isLogoComing.value = true
    const failures = await upload([file], true)
    if (!failures) return
    isLogoComing.value = false
    logoProblem.value = failures.join('\n')
  }

  return { isUploading, isLogoComing, logoProblem, addImages, addLogo }
}
