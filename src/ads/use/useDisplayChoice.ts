import { computed, ref } from 'vue'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'
import type { DeviceFilter } from '@/devices/list/useDeviceFilters'
import { storesFor, withConnection, type WorkToUse } from './displays'

const silent = { silent: true }

/** The displays of all the merchant's stores, narrowed down, and the chosen one of them. */
export function useDisplayChoice(work: () => WorkToUse) {
  const context = useContextStore()
  /** 0 for all stores. */
  const storeId = ref(0)
  const deviceId = ref(0)
  const filter = ref<DeviceFilter>('all')
  const isLoading = ref(false)
  const nextLoad = latestWins()

  const stores = computed(() => storesFor(work(), context.stores))
  const listedStores = computed(() => stores.value.filter(({ id }) => !storeId.value || id === storeId.value))
  const displays = computed(() => listedStores.value.flatMap(({ id }) => context.devicesByStore[id] ?? []))
  const shown = computed(() => withConnection(displays.value, filter.value))
  /** One that the filter hides stays chosen. */
  const chosen = computed(() => displays.value.find(({ id }) => id === deviceId.value))
  const hasFailed = computed(
    () => context.storesError || listedStores.value.some(({ id }) => context.devicesError[id]),
  )

  async function load(): Promise<void> {
    const isCurrent = nextLoad()
    isLoading.value = true
    await context.loadStores(true, silent)
    if (!isCurrent()) return
    if (!stores.value.some(({ id }) => id === storeId.value)) storeId.value = 0
    await loadDisplays()
  }

  async function loadDisplays(): Promise<void> {
    const isCurrent = nextLoad()
    isLoading.value = true
    await inGroups(listedStores.value, ({ id }) => context.loadDevices(id, true, silent))
    if (!isCurrent()) return
    isLoading.value = false
    if (chosen.value) return
    // Who has one display need not choose it. In the place of a chosen one that is gone stands no other.
    const [only, ...others] = displays.value
    deviceId.value = only && !others.length && !deviceId.value ? only.id : 0
  }

  function chooseStore(id: number): void {
    if (id === storeId.value) return
    storeId.value = id
    deviceId.value = 0
    void loadDisplays()
  }

  return {
    storeId,
    deviceId,
    filter,
    isLoading,
    hasFailed,
    stores,
    displays,
    shown,
    chosen,
    load,
    chooseStore,
    stopLoading: nextLoad,
  }
}
