import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'
import { useRecord } from '@/core/async/useRecord'
import { isHttpNotFound } from '@/core/http/errors'
import { getScheduleOverview, type OverviewDevice } from '@/playback/schedule/scheduleOverview'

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
  const {
    record: answer,
    state,
    refresh,
  } = useRecord({ request: getScheduleOverview, isMissing: isHttpNotFound, pause: PAUSE })

  const overview = computed(() => ({
    unsupported: state.value === 'missing',
    loaded: answer.value !== null,
    failed: state.value === 'failed',
    truncated: answer.value?.truncated ?? false,
    devices: new Map(
      answer.value?.devices
        .filter((device) => device.storeId === toValue(storeId))
        .map((device) => [device.id, device]),
    ),
  }))
  return { overview, refresh }
}
