import { ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRoute, useRouter } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import type { ApiRequestOptions } from '@/core/http/client'
import { errorCode } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { stableStringify } from '@/core/stableStringify'
import { newerVersions, type NewerVersions } from '../newerVersion'
import { readAd } from '../readAd'

/** One work as the service has it. A work that was shown once stays when it cannot be read again. */
export function useAd(adId: number) {
  const { t } = useI18n()
  const { query } = useRoute()
  const router = useRouter()
  const ad = shallowRef<Ad | null>(null)
  /** A newer version that is not finished. */
  const draft = shallowRef<Ad | null>(null)
  const isLoading = ref(true)
  const isUnavailable = ref(false)
  const failure = shallowRef<unknown>(null)
  const begin = latestWins()

  async function read(options?: ApiRequestOptions): Promise<{ work: Ad; newer: NewerVersions }> {
    const work = await readAd(adId, options)
    return { work, newer: await newerVersions(work) }
  }

  /** False also when nobody waits for the answer any more. */
  async function load(): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = true
    let error: unknown
    const answer = await read().catch((reason: unknown) => void (error = reason))
    if (!isCurrent()) return false
    failure.value = error
    if (answer?.newer.savedId && !ad.value) {
      void router.replace({ path: path`/ad/${answer.newer.savedId}`, query })
      return false
    }
    isLoading.value = false
    if (answer) {
      ad.value = answer.work
      draft.value = answer.newer.draft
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
      const { work, newer } = await read({ silent: true })
      if (!isCurrent()) return false
      if (stableStringify(work) !== stableStringify(ad.value)) ad.value = work
      draft.value = newer.draft
      return true
    } catch (error) {
      if (isCurrent() && errorCode(error) === 404) {
        failure.value = error
        isUnavailable.value = true
      }
      return false
    }
  }

  return { ad, draft, isLoading, isUnavailable, failure, load, renew }
}
