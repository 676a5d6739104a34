import { ref } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'

/** The picked picture that an ad is to look like, while it is made fit for upload: any that the phone can read will do. */
export function useReferenceImage() {
  const begin = latestWins()
  const isReading = ref(false)

  /** Null with a problem, and without one where nobody waits for it any more. */
  async function read(file: File, isWanted: () => boolean): Promise<{ file?: File; problem?: string }> {
    const isCurrent = begin()
    isReading.value = true
    const prepared = await prepareImageFile(file, { anyImage: true })
    isReading.value = false
    if (!isCurrent() || !isWanted()) return {}
    return prepared.ok ? { file: prepared.file } : { problem: t(imageProblemKey(prepared.problem)) }
  }
  return { isReading, read }
}
