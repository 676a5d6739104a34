import { ref } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { failureText } from '@/core/http/client'
import { errorCode, type ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'

/** The work that a page's address names. `take` gives the words for one that the page has no use for. */
export function useNamedWork(id: number, take: (work: Ad) => string) {
  const begin = latestWins()
  const isReading = ref(false)
  const failure = ref('')
  const canRetry = ref(false)

  async function read(): Promise<void> {
    const isCurrent = begin()
    isReading.value = true
    try {
      const { data } = await getAd(id, { silent: true })
      if (!isCurrent()) return
      failure.value = take(data)
      canRetry.value = false
    } catch (error) {
      if (!isCurrent()) return
      canRetry.value = errorCode(error) !== 404
      failure.value = canRetry.value
        ? t('creatorFlow.readFailedReason', { reason: failureText(error as ApiError) })
        : t('creatorFlow.uploadWorkGone')
    }
    isReading.value = false
  }

  return { isReading, failure, canRetry, read }
}
