import { ref, shallowRef } from 'vue'
import type { Device } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { isId } from '@/core/records'
import { getDevice } from '@/devices/api'

/** A display that hangs in a store. */
export type PlacedDevice = Device & { storeId: number }

export const isPlaced = (device: Device | null, id: number): device is PlacedDevice =>
  device?.id === id && Boolean(device.storeId)

/** The display that the page is about. */
export function useDisplay(id: number) {
  const device = shallowRef<PlacedDevice | null>(null)
  /** "missing": there is no such display, or no longer in any store. "unread": nobody answered. */
  const state = ref<'loading' | 'ready' | 'missing' | 'unread'>('loading')
  const failure = shallowRef<unknown>(null)
  const begin = latestWins()

  async function loadDevice(): Promise<PlacedDevice | null> {
    if (!isId(id)) {
      state.value = 'missing'
      return null
    }
    const isCurrent = begin()
    state.value = 'loading'
    try {
      const { data } = await getDevice(id, { silent: true })
      if (!isCurrent()) return null
      device.value = isPlaced(data, id) ? data : null
      state.value = device.value ? 'ready' : 'missing'
    } catch (error) {
      if (!isCurrent()) return null
      failure.value = error
      state.value = errorCode(error) === 404 ? 'missing' : 'unread'
    }
    return device.value
  }

  return { device, state, failure, loadDevice }
}
