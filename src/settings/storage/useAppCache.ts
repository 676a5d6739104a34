/*
 * Reads how much the app's caches hold and clears the chosen ones. read() fills info, chosenSize
 * follows from info and the choice, and clear() runs only when that size is above 0. A go that
 * clears everything stores a receipt and moves to the result page. Otherwise a message appears and
 * the sizes are read again, and after a partial go only the leftovers stay chosen.
 */
import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import { sizeText } from '@/core/format/bytes'
import {
  cacheManagementAvailable,
  clearCacheItems,
  readCacheInfo,
  type CacheInfo,
  type CacheItemKey,
} from '@/core/platform/appStorage'
import { readCacheSelection, saveCacheReceipt, saveCacheSelection } from './cacheRecords'

/** What the app keeps on the phone, and clearing it. `onBusy` hears at once when clearing begins and ends. */
export function useAppCache(onBusy: (busy: boolean) => void) {
  const { t } = useI18n()
  const router = useRouter()
  const begin = latestWins()

  /** Null while it is being read, and when that failed. */
  const info = ref<CacheInfo | null>(null)
  const isReading = ref(false)
  const isClearing = ref(false)
  const problem = ref('')
  const chosen = ref(readCacheSelection())
  /** By attempts that left something behind. */
  let freedSoFar = 0

  const chosenSize = computed(() =>
    chosen.value.reduce((total, key) => total + (info.value?.items[key] ?? 0), 0),
  )

  async function read(): Promise<void> {
    if (!cacheManagementAvailable() || isClearing.value) return
    const isCurrent = begin()
    // Without info chosenSize is 0, so clear() cannot start during a read.
    info.value = null
    isReading.value = true
    const answer = await readCacheInfo().catch(() => null)
    if (!isCurrent()) return
    info.value = answer
    isReading.value = false
  }

  function choose(keys: readonly CacheItemKey[]): void {
    chosen.value = keys
    saveCacheSelection(keys)
  }

  function setClearing(value: boolean): void {
    isClearing.value = value
    onBusy(value)
  }

  async function clear(): Promise<void> {
    if (isClearing.value || !chosenSize.value) return
    const isCurrent = begin()
    setClearing(true)
    problem.value = ''
    const results = await clearCacheItems(chosen.value).catch(() => null)
    if (!isCurrent()) return
    // Must come before replace() and read(): the listener hears the end before the navigation
    // starts, and read() returns at once while isClearing is set.
    setClearing(false)
    if (results?.every(({ ok }) => ok)) {
      const items = results.map(({ key, freedBytes }) => ({ key, freedBytes }))
      saveCacheReceipt({ at: new Date().toISOString(), items })
      freedSoFar = 0
      await router.replace('/settings/storage-result')
      return
    }
    if (results) {
      // Failed items may have freed a part too: 2048 from one and 512 from another make 2560, and
      // a later partial go adds to that.
      freedSoFar += results.reduce((total, { freedBytes }) => total + freedBytes, 0)
      choose(results.filter(({ ok }) => !ok).map(({ key }) => key))
      problem.value = t('set.storagePartial', { size: sizeText(freedSoFar) })
    } else {
      problem.value = t('set.storageCleanFailed')
    }
    await read()
  }

  return { info, isReading, isClearing, problem, chosen, chosenSize, read, choose, clear }
}
