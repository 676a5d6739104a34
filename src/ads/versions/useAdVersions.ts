import { ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import type { Ad } from '@/core/api/adRecord'
import { createAdVersion, listAdVersions } from '@/core/api/ads'
import { applyChange } from '@/core/async/applyChange'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { t } from '@/core/messages/catalog'
import { isId } from '@/core/records'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { adPreviewMedia, isCurrentRecord } from '../adContent'
import { isFinished } from '../shownWork'

/** Works of earlier releases can be looked at, but not copied. A brief without media would hide what is finished. */
export function canBecomeNewest(version: Ad, latestId: number): boolean {
  return version.id !== latestId && isCurrentRecord(version) && isFinished(version)
}

/** The versions of a work, and the way of an earlier one back to the top. */
export function useAdVersions(adId: number) {
  const begin = latestWins()
  const versions = shallowRef<readonly Ad[]>([])
  const latestId = ref(0)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** The version that is being made the newest; 0 for none. */
  const busyId = ref(0)

  async function load(): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    hasFailed.value = false
    try {
      if (!isId(adId)) throw new Error('no ad has this address')
      const { data } = await listAdVersions(adId)
      if (!isCurrent()) return
      versions.value = data.list
      latestId.value = data.latestId || (versions.value[0]?.id ?? 0)
    } catch {
      if (!isCurrent()) return
      hasFailed.value = true
    }
    isLoading.value = false
  }

  /** The answer to an earlier try may have been lost: then a version that is not on the page yet shows the same. */
  async function isCopied(version: Ad): Promise<boolean> {
    const { data } = await listAdVersions(adId)
    const known = new Set(versions.value.map(({ id }) => id))
    const shown = adPreviewMedia(version)?.url
    return data.list.some((other) => !known.has(other.id) && adPreviewMedia(other)?.url === shown)
  }

  async function makeNewest(version: Ad): Promise<void> {
    if (busyId.value) return
    const isSameUser = sameUser()
    busyId.value = version.id
    let isSent = false
    const isDone = await useConfirmSheet({
      title: t('adDetail.versions.useTitle', { n: version.versionNo ?? 1 }),
      message: t('adDetail.versions.useMsg'),
      confirmText: t('adDetail.versions.use'),
      run: () =>
        applyChange({
          async send() {
            if (isSent && (await isCopied(version))) return
            isSent = true
            await createAdVersion(version.id, {}, { silent: true })
          },
          isDone: () => isCopied(version),
          refused: t('adDetail.versions.useFailed'),
        }),
    })
    if (isDone && isSameUser()) showToast(t('adDetail.versions.used'))
    if (isSent && isSameUser()) await load()
    busyId.value = 0
  }

  void load()
  watch(comebacks, () => hasFailed.value && load())
  return { versions, latestId, isLoading, hasFailed, busyId, load, makeNewest }
}
