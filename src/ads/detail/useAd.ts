import { ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRoute, useRouter } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { stableStringify } from '@/core/stableStringify'
import { newerVersion } from '../newerVersion'
import { readAd } from '../readAd'

/** One work as the service has it. A work that was shown once stays when it cannot be read again. */
export function useAd(adId: number) {
  const { t } = useI18n()
  const { query } = useRoute()
  const router = useRouter()
  const ad = shallowRef<Ad | null>(null)
  const isLoading = ref(true)
  const isUnavailable = ref(false)
  const begin = latestWins()

  async function read(): Promise<{ work: Ad; newerId: number }> {
    const work = await readAd(adId)
    return { work, newerId: ad.value ? 0 : await newerVersion(work) }
  }

  /** False also when nobody waits for the answer any more. */
  async function load(): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = true
    const answer = await read().catch(() => null)
    if (!isCurrent()) return false
    if (answer?.newerId) {
      void router.replace({ path: path`/ad/${answer.newerId}`, query })
      return false
    }
    isLoading.value = false
    if (answer) {
      ad.value = answer.work
      isUnavailable.value = false
      return true
    }
    if (ad.value) showToast(t('adDetail.loadFailed'))
    else isUnavailable.value = true
    return false
  }

  /** As the merchant comes back to it: only what has changed meanwhile tells of the second look. */
  async function renew(): Promise<boolean> {
    if (!ad.value || isUnavailable.value) return load()
    if (isLoading.value) return false
    const isCurrent = begin()
    try {
      const work = await readAd(adId, { silent: true })
      if (!isCurrent()) return false
      if (stableStringify(work) !== stableStringify(ad.value)) ad.value = work
      return true
    } catch (error) {
      if (isCurrent() && errorCode(error) === 404) isUnavailable.value = true
      return false
    }
  }

  return { ad, isLoading, isUnavailable, load, renew }
}
