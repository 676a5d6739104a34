import type { Device } from '@/core/api/devices'
import { useRecord } from '@/core/async/useRecord'
import { listBoundDevices } from './boundDevices'

const PAUSE = 5000

export interface CareRow<State> {
  /** Of the display. */
  id: number
  device: Device
  state: State
}

/** What the service keeps for the care of all displays that stand in stores, in its order. */
export function useCareList<State extends { deviceId: number }>(
  request: () => Promise<{ data: State[] }>,
  isOpen: (state: State) => boolean,
) {
  async function readRows(): Promise<{ data: CareRow<State>[] }> {
    const [{ data: states }, devices] = await Promise.all([request(), listBoundDevices()])
    const byId = new Map(devices.map((device) => [device.id, device]))
    const data = states.flatMap((state) => {
      const device = byId.get(state.deviceId)
      return device ? { id: device.id, device, state } : []
    })
    return { data }
  }
  return useRecord({
    request: readRows,
    isMissing: () => false,
    pause: PAUSE,
    isOpen: (rows) => rows.some(({ state }) => isOpen(state)),
  })
}
