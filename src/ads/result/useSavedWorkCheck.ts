import { ref, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { errorCode, isClientError } from '@/core/http/errors'
import { useUserStore } from '@/core/stores/user'

interface SavedWork {
  adId: number
  /** Whether what the service gives can be played. */
  ready?: (ad: Ad) => boolean
}

/** Asks whether a saved work still stands before a merchant chooses a display for it. */
export function useSavedWorkCheck(work: () => SavedWork) {
  const { t } = useI18n()
  const user = useUserStore()
  const isChecking = ref(false)
  const problem = ref('')
  const nextCheck = latestWins()

  watch(
    () => user.userInfo?.id,
    () => {
      nextCheck()
      isChecking.value = false
      problem.value = ''
    },
  )

  /** False also when nobody waits for the answer any more. */
  async function check(): Promise<boolean> {
    const isCurrent = nextCheck()
    isChecking.value = true
    problem.value = ''
    const found = await readProblem(work())
    if (!isCurrent()) return false
    isChecking.value = false
    problem.value = found && t(found)
    return !found
  }

  return { isChecking, problem, check }
}

async function readProblem({ adId, ready = () => true }: SavedWork): Promise<string> {
  try {
    const { data } = await getAd(adId)
    return data.id === adId && ready(data) ? '' : 'creatorFlow.savedUnavailable'
  } catch (error) {
    const isBusy = errorCode(error) === 429
    return isClientError(error) && !isBusy ? 'creatorFlow.savedUnavailable' : 'creatorFlow.savedRetry'
  }
}
