import { computed, type MaybeRefOrGetter } from 'vue'
import { useDeviceFilters } from '../list/useDeviceFilters'
import { useStoreDevices } from '../list/useStoreDevices'
import { pendingInStore, storeTaskStates, type StoreReading } from './storeTasks'
import { useActiveReviews } from './useActiveReviews'
import { useStoreScheduleOverview } from './useStoreScheduleOverview'

/** The displays of a store with what stands for each, kept fresh while the page is seen. */
export function useStoreTasks(storeId: MaybeRefOrGetter<number>) {
  const { overview, refresh: refreshOverview } = useStoreScheduleOverview(storeId)
  const isUnsupported = () => overview.value.unsupported
  const displays = useStoreDevices(storeId, { schedules: isUnsupported })
  const { devices, schedules, failed, stale, isOutdated, now } = displays
  const narrowing = useDeviceFilters(devices, failed)
  const activeReviews = useActiveReviews(isUnsupported, now)

  const reading = computed<StoreReading>(() => ({
    devices: devices.value,
    overview: overview.value,
    schedules: schedules.value,
    activeReviews: activeReviews.value,
    verified: narrowing.verified.value,
    isOutdated: isOutdated.value,
    now: new Date(now.value),
  }))
  const tasks = computed(() => storeTaskStates(reading.value))
  const online = computed(() => (stale.value ? null : narrowing.counts.value.online))
  const pending = computed(() => (failed.value ? null : pendingInStore(reading.value)))

  async function reload(): Promise<void> {
    await Promise.all([displays.refresh(true), refreshOverview()])
  }

  return { devices, failed, stale, loading: displays.loading, narrowing, tasks, online, pending, reload }
}
