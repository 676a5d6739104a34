import { computed, shallowRef, watch, type Ref } from 'vue'
import { useRoute } from 'vue-router'
import { deviceName } from '@/core/api/devices'
import { t } from '@/core/messages/catalog'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useContextStore } from '@/core/stores/context'
import type { ScheduleOverview } from '@/playback/schedule/scheduleOverview'
import { filterQuery, narrow, readFilter, type OverviewFilter } from './overviewFilter'

/** What the merchant narrows the displays down to. It stands in the page's address. */
export function useOverviewFilter(overview: Readonly<Ref<ScheduleOverview | null>>) {
  const writeQuery = usePageQuery({ staysInPlace: true })
  const context = useContextStore()
  void context.loadStores(false, { silent: true })

  const filter = shallowRef(readFilter(useRoute().query))
  const devices = computed(() => overview.value?.devices ?? [])
  const narrowed = computed(() => narrow(devices.value, filter.value))

  function change(wanted: Partial<OverviewFilter>): void {
    filter.value = { ...filter.value, ...wanted }
    void writeQuery((query) => ({ ...query, ...filterQuery(filter.value) }))
  }
  watch(overview, (known) => {
    const { deviceId } = filter.value
    if (known && deviceId && !known.devices.some(({ id }) => id === deviceId)) change({ deviceId: 0 })
  })

  const storeOptions = computed(() => {
    const known = context.stores.length
      ? context.stores
      : devices.value.map(({ storeId, storeName }) => ({ id: storeId, name: storeName }))
    const names = new Map(known.map(({ id, name }) => [id, name]))
    return [
      { value: 0, label: t('sched.allStores') },
      ...[...names].map(([value, label]) => ({ value, label })),
    ]
  })
  const deviceOptions = computed(() => {
    const { storeId } = filter.value
    const ofStore = devices.value.filter((device) => !storeId || device.storeId === storeId)
    return [
      { value: 0, label: t('sched.allDevices') },
      ...ofStore.map((device) => ({ value: device.id, label: deviceName(device) })),
    ]
  })

  return { filter, narrowed, storeOptions, deviceOptions, change }
}

export type OverviewNarrowing = ReturnType<typeof useOverviewFilter>
