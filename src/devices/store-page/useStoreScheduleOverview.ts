import { computed, ref, shallowRef, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { isHttpNotFound } from '@/core/http/errors'
import {
  getScheduleOverview,
  type OverviewDevice,
  type ScheduleOverview,
} from '@/playback/schedule-overview/scheduleOverview'

const PAUSE = 15_000

export type StoreOverviewEntry = Pick<OverviewDevice, 'pendingCount' | 'representative'>

export interface StoreOverviewState {
  /** An older service, which has no overview: the displays' own tasks tell instead. */
  unsupported: boolean
  loaded: boolean
  /** The last read failed. */
  failed: boolean
  /** Displays may be missing in it. */
  truncated: boolean
  devices: ReadonlyMap<number, StoreOverviewEntry>
}

/** What stands for each display of a store, kept fresh while the page is seen. */
export function useStoreScheduleOverview(storeId: MaybeRefOrGetter<number | undefined>): {
  overview: ComputedRef<StoreOverviewState>
  refresh: () => Promise<void>
} {
  const answer = shallowRef<ScheduleOverview>()
  const unsupported = ref(false)
  const failed = ref(false)

  const refresh = pollWhileSeen(
    async (isCurrent) => {
      try {
        const { data } = await getScheduleOverview()
        if (!isCurrent()) return
        answer.value = data
        unsupported.value = failed.value = false
      } catch (error) {
        if (!isCurrent()) return
        if (isHttpNotFound(error)) unsupported.value = true
        else failed.value = true
      }
    },
    PAUSE,
    () => !unsupported.value,
  )

  const overview = computed(() => ({
    unsupported: unsupported.value,
    loaded: answer.value !== undefined,
    failed: failed.value,
    truncated: answer.value?.truncated ?? false,
    devices: new Map(
      answer.value?.devices
        .filter((device) => device.storeId === toValue(storeId))
        .map((device) => [device.id, device]),
    ),
  }))
  return { overview, refresh }
}
