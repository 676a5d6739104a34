import { ref } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { getAd, listAdVersions } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { failureText } from '@/core/http/client'
import { errorCode, type ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'

export const readWork = async (id: number): Promise<Ad> => (await getAd(id, { silent: true })).data

/** Its artwork may have been replaced since, and nobody wants the old one in a display's task. */
export async function readNewest(id: number): Promise<Ad> {
  const work = await readWork(id)
  const { versionNo = 1, versionCount = 1 } = work
  const { latestId = id } = versionNo < versionCount ? (await listAdVersions(id)).data : {}
  return latestId === id ? work : readWork(latestId)
}

/** The work that a page's address names. `take` gives the words for one that the page has no use for. */
export function useNamedWork(find: () => Promise<Ad>, take: (work: Ad) => string) {
  const begin = latestWins()
  const isReading = ref(false)
  const failure = ref('')
  const canRetry = ref(false)

  async function read(): Promise<void> {
    const isCurrent = begin()
    isReading.value = true
    try {
      const work = await find()
      if (!isCurrent()) return
      failure.value = take(work)
      canRetry.value = false
    } catch (error) {
      if (!isCurrent()) return
      canRetry.value = errorCode(error) !== 404
      failure.value = canRetry.value
        ? t('creatorFlow.readFailedReason', { reason: failureText(error as ApiError) })
        : t('creatorFlow.workGone')
    }
    isReading.value = false
  }

  return { isReading, failure, canRetry, read }
}
