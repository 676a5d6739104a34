import { computed, ref, shallowRef } from 'vue'
import { deviceName } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { isHttpNotFound } from '@/core/http/errors'
import type { Orientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { deviceOrientation } from '@/devices/deviceScreen'
import { serverZone } from '@/playback/schedule-overview/serverZone'
import { getScheduleOverview, type OverviewDevice } from '@/playback/schedule/scheduleOverview'
import type { BatchDraft } from './batchDraft'
import type { BatchTarget } from './taskBatch'

/** What is said of a display. */
export interface BatchDisplay {
  id: number
  name: string
  storeId: number
  store: string
  isOnline: boolean
  orientation: Orientation | undefined
}

/** The displays of a batch. One that is gone or hangs in another store by now leaves it. */
export function useBatchDisplays(batch: BatchDraft) {
  const context = useContextStore()
  const devices = shallowRef<ReadonlyMap<number, OverviewDevice>>(new Map())
  /** The phone's clock is not the one by which the displays play. */
  const hasOtherClock = ref(false)
  const state = ref<'loading' | 'ready' | 'failed' | 'unsupported'>('loading')
  /** Those that have left it while the page stands. */
  const dropped = shallowRef<readonly BatchDisplay[]>([])
  const begin = latestWins()

  function describe({ deviceId: id, storeId }: BatchTarget): BatchDisplay {
    const device = devices.value.get(id)
    const store = device?.storeId === storeId ? device.storeName : ''
    return {
      id,
      name: (device && deviceName(device)) || t('batch.deviceN', { id }),
      storeId,
      store: store || (context.stores.find((one) => one.id === storeId)?.name ?? ''),
      isOnline: device?.status === 'online',
      orientation: deviceOrientation(device),
    }
  }
  const list = computed(() => batch.targets.map(describe))

  function drop(isOut: (target: BatchTarget) => boolean): void {
    const out = batch.targets.filter(isOut)
    if (!out.length) return
    dropped.value = [...dropped.value, ...out.map(describe)]
    batch.targets = batch.targets.filter((target) => !out.includes(target))
  }

  /** True once they are there. */
  async function load(): Promise<boolean> {
    const isCurrent = begin()
    state.value = 'loading'
    try {
      const { data } = await getScheduleOverview()
      if (!isCurrent()) return false
      devices.value = new Map(data.devices.map((device) => [device.id, device]))
      hasOtherClock.value = serverZone(data.utcOffsetMinutes, Date.now()) !== ''
      drop(({ deviceId, storeId }) => devices.value.get(deviceId)?.storeId !== storeId)
      state.value = 'ready'
      return true
    } catch (error) {
      if (isCurrent()) state.value = isHttpNotFound(error) ? 'unsupported' : 'failed'
      return false
    }
  }

  return { list, state, hasOtherClock, dropped, describe, drop, load }
}

export type BatchDisplays = ReturnType<typeof useBatchDisplays>
