import { computed, type Ref } from 'vue'
import { useChosenDisplays } from '@/devices/choice/useChosenDisplays'
import type { ScheduleOverview } from '@/playback/schedule/scheduleOverview'
import { readTarget } from '../batch/batchDraft'

/** The displays that are to get the same ads, each in the store where the merchant saw it. */
export function useSelection(overview: Readonly<Ref<ScheduleOverview | null>>) {
  const selection = useChosenDisplays({
    key: 'deviceSchedule',
    rows: computed(() => overview.value?.devices ?? null),
    read: readTarget,
    choiceOf: ({ id, storeId }) => ({ deviceId: id, storeId }),
  })
  const { chosen, hasDropped } = selection

  function clear(): void {
    hasDropped.value = false
    chosen.value = []
  }
  return { ...selection, clear }
}

export type Selection = ReturnType<typeof useSelection>
