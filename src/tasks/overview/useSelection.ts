import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { readPageState, writePageState } from '@/core/navigation/pageState'
import { useUserStore } from '@/core/stores/user'
import type { OverviewDevice, ScheduleOverview } from '@/playback/schedule/scheduleOverview'
import { readTargets } from '../batch/batchDraft'
import type { BatchTarget } from '../batch/taskBatch'

const KEY = 'deviceSchedule'

/** The displays that are to get the same ads. Whoever steps back to the page finds them chosen. */
export function useSelection(overview: Readonly<Ref<ScheduleOverview | null>>) {
  const owner = useUserStore().userInfo?.id ?? 0
  const chosen = shallowRef<readonly BatchTarget[]>(
    readTargets(readPageState<{ items?: unknown }>(KEY, owner)?.items),
  )
  watch(chosen, (items) => writePageState(KEY, owner, { items }))
  const chosenIds = computed(() => new Set(chosen.value.map(({ deviceId }) => deviceId)))

  /** Some were chosen in a store where they no longer are. */
  const hasDropped = ref(false)
  watch(overview, (known) => {
    if (!known) return
    const stores = new Map(known.devices.map(({ id, storeId }) => [id, storeId]))
    const staying = chosen.value.filter(({ deviceId, storeId }) => stores.get(deviceId) === storeId)
    if (staying.length === chosen.value.length) return
    chosen.value = staying
    hasDropped.value = true
  })

  function choose(devices: readonly OverviewDevice[], isChosen: boolean): void {
    hasDropped.value = false
    const ids = new Set(devices.map(({ id }) => id))
    chosen.value = isChosen
      ? readTargets([...chosen.value, ...devices.map(({ id, storeId }) => ({ deviceId: id, storeId }))])
      : chosen.value.filter(({ deviceId }) => !ids.has(deviceId))
  }

  function clear(): void {
    hasDropped.value = false
    chosen.value = []
  }

  return { chosen, chosenIds, hasDropped, choose, clear }
}

export type Selection = ReturnType<typeof useSelection>
