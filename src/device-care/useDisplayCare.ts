import { computed, shallowRef } from 'vue'
import type { Device } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { useRecord } from '@/core/async/useRecord'
import { useContextStore } from '@/core/stores/context'
import { getDevice } from '@/devices/api'
import { maintenanceErrorCode } from './refusals'

const PAUSE = 5000
const silent = { silent: true }

/** What the service keeps for the care of one display, read again every few seconds while that `isOpen`. */
export function useDisplayCare<State>(
  id: number,
  request: () => Promise<{ data: State }>,
  isOpen: (state: State) => boolean,
) {
  const context = useContextStore()
  const begin = latestWins()
  const device = shallowRef<Device | null>(null)

  /** Nothing waits for it: only names come from here. */
  async function readDevice(): Promise<void> {
    const isNewest = begin()
    void context.loadStores(false, silent)
    const answer = await getDevice(id, silent).catch(() => null)
    if (answer && isNewest()) device.value = answer.data
  }

  const reading = useRecord<State>({
    id: () => id,
    request: () => {
      void readDevice()
      return request()
    },
    isMissing: (error) => maintenanceErrorCode(error) === 'device_not_found',
    pause: PAUSE,
    isOpen,
  })
  const storeName = computed(() => {
    const store = context.stores.find((known) => known.id === device.value?.storeId)
    return device.value?.store?.name || store?.name || ''
  })
  /** Why the last reading failed; empty when it did not. */
  const failureCode = computed(() => {
    const failure = reading.failure.value
    return failure === undefined ? '' : maintenanceErrorCode(failure)
  })
  return { id, device, storeName, failureCode, ...reading }
}
