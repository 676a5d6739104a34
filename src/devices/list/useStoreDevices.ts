import { computed, ref, shallowReactive, shallowRef, toRaw, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { inGroups } from '@/core/async/inGroups'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { readingClock } from '@/core/async/readingClock'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { listDeviceSchedules } from '@/playback/api'
import type { DeviceScheduleState } from '../deviceSchedules'

const PAUSE = 15_000
const silent = { silent: true }

interface Options {
  /** Whether the tasks are read at all. */
  schedules?: MaybeRefOrGetter<boolean>
}

/** The displays of a store and their tasks, kept fresh while the page is seen. */
export function useStoreDevices(
  storeId: MaybeRefOrGetter<number | null | undefined>,
  { schedules: withSchedules = true }: Options = {},
) {
  const context = useContextStore()
  const user = useUserStore()

  const noSchedules = () => shallowReactive(new Map<number, DeviceScheduleState>())
  const schedules = shallowRef(noSchedules())
  const loading = ref(false)
  const { now, isOutdated, look, stamp } = readingClock()

  const id = computed(() => toValue(storeId) ?? null)
  // A list is replaced and never changed in place: raw, a thousand displays are read without a thousand watchers.
  const devices = computed(() => (id.value === null ? [] : toRaw(context.devicesByStore[id.value] ?? [])))
  const ready = computed(
    () => context.storesLoaded && (id.value === null || !!context.devicesLoaded[id.value]),
  )
  const failed = computed(
    () => context.storesError || (id.value !== null && !!context.devicesError[id.value]),
  )

  async function readTasks(deviceId: number): Promise<DeviceScheduleState> {
    try {
      const { data } = await listDeviceSchedules(deviceId, silent)
      return { list: data, loaded: true, failed: false }
    } catch {
      const before = schedules.value.get(deviceId)
      return { list: before?.list ?? [], loaded: before?.loaded ?? false, failed: true }
    }
  }

  async function load(isCurrent: () => boolean, withStores: boolean): Promise<void> {
    if (withStores || !context.storesLoaded || context.storesError) await context.loadStores(true, silent)
    const store = id.value
    if (!isCurrent() || store === null || !context.stores.some((one) => one.id === store)) return

    const read = noSchedules()
    async function readAllTasks(): Promise<void> {
      const unread = devices.value.filter((device) => !read.has(device.id))
      await inGroups(unread, async ({ id: deviceId }) => {
        if (!isCurrent()) return
        const tasks = await readTasks(deviceId)
        if (!isCurrent()) return
        read.set(deviceId, tasks)
        // A display's first tasks appear as they arrive, the later ones of all displays together.
        if (!schedules.value.has(deviceId)) schedules.value.set(deviceId, tasks)
      })
    }
    // The stores brought their displays along: the first tasks need not wait until these are read once more.
    const isFirst = toValue(withSchedules) && !schedules.value.size
    await Promise.all([context.loadDevices(store, true, silent), isFirst && readAllTasks()])
    if (!isCurrent() || !toValue(withSchedules)) return
    // With the service away, fifty more reads would only put off the next try: the last tasks stand.
    if (context.devicesError[store] && schedules.value.size) return
    await readAllTasks()
    if (isCurrent()) schedules.value = read
  }

  const refresh = pollWhileSeen(async (isCurrent, isReturn) => {
    loading.value = true
    look()
    await load(isCurrent, isReturn)
    if (!isCurrent()) return
    stamp()
    loading.value = false
  }, PAUSE)

  watch([id, () => user.userInfo?.id], () => {
    schedules.value = noSchedules()
    void refresh()
  })
  watch(
    () => toValue(withSchedules),
    (isOn) => {
      if (isOn) void refresh()
    },
  )

  return {
    devices,
    schedules,
    loading,
    ready,
    failed,
    now,
    refresh,
    isOutdated,
    /** Nobody knows how the displays do now. */
    stale: computed(() => failed.value || isOutdated.value),
  }
}
