import { ref, shallowRef } from 'vue'
import type { Device } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { readingClock } from '@/core/async/readingClock'
import { isHttpNotFound } from '@/core/http/errors'
import { isId } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { listDeviceSchedules } from '@/playback/api'
import type { Schedule } from '@/playback/schedule/schedule'
import { getDevice } from '../api'

const PAUSE = 15_000
const silent = { silent: true }

export type DeviceRecord = ReturnType<typeof useDevice>

/** One display with its tasks, kept fresh while somebody looks at it. */
export function useDevice(id: number) {
  const context = useContextStore()
  const begin = latestWins()
  const device = shallowRef<Device | null>(null)
  const schedules = shallowRef<readonly Schedule[]>([])
  /** How the last read went. After "failed" an earlier record may still stand; after "gone" none does. */
  const reading = ref<'first' | 'done' | 'gone' | 'failed'>('first')
  const tasksReading = ref<'first' | 'done' | 'failed'>('first')
  const isBusy = ref(false)
  const { now, isOutdated, look, stamp } = readingClock()

  function show(fresh: Device): void {
    device.value = fresh
    reading.value = 'done'
    context.upsertDevice(fresh)
    if (fresh.storeId) context.selectStore(fresh.storeId)
  }

  function drop(): void {
    device.value = null
    if (reading.value !== 'gone') context.removeDevice(id)
    reading.value = 'gone'
  }

  async function readDevice(isCurrent: () => boolean): Promise<void> {
    try {
      const { data } = await getDevice(id, silent)
      if (isCurrent()) show(data)
    } catch (error) {
      if (!isCurrent()) return
      if (isHttpNotFound(error)) drop()
      else reading.value = 'failed'
    }
    if (isCurrent() && reading.value !== 'failed') stamp()
  }

  async function readTasks(isCurrent: () => boolean): Promise<void> {
    const tasks = await listDeviceSchedules(id, silent).catch(() => null)
    if (!isCurrent()) return
    if (tasks) schedules.value = tasks.data
    tasksReading.value = tasks ? 'done' : 'failed'
  }

  /** Only names wait for the stores. */
  async function readStores(isCurrent: () => boolean): Promise<void> {
    await context.loadStores(false, silent)
    if (isCurrent() && device.value?.storeId) context.selectStore(device.value.storeId)
  }

  async function load(isSeen: () => boolean): Promise<void> {
    if (isBusy.value) return
    if (!isId(id)) return drop()
    const isNewest = begin()
    const isCurrent = () => isSeen() && isNewest()
    look()
    void readStores(isCurrent)
    await Promise.all([readDevice(isCurrent), readTasks(isCurrent)])
  }
  const refresh = pollWhileSeen(load, PAUSE)

  /**
   * Does one thing at a time. What is being read meanwhile would show the display as it was before, and is dropped.
   * `work` asks after every wait whether its page still stands.
   */
  async function act<T>(work: (isCurrent: () => boolean) => Promise<T>): Promise<T | undefined> {
    if (isBusy.value) return undefined
    isBusy.value = true
    return work(begin()).finally(() => (isBusy.value = false))
  }

  return { id, device, schedules, reading, now, isOutdated, tasksReading, isBusy, show, refresh, act }
}
