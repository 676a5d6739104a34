/*
 * Holds a merchant's stores, the displays of each store and the current choice of both. Lists come
 * in through loadAll, which collects the pages, shows them only while their load is still the
 * newest, and then replays the edits made in the meantime. Turn counters decide which answer
 * counts, and removals and resets advance them so that late answers are dropped. The choice is
 * saved per user; when the user id changes, everything is emptied and the choice of the new user
 * is read.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { defineStore } from 'pinia'
import { listDevices, type Device } from '@/core/api/devices'
import { readAllRows, type PageRequest } from '@/core/api/readAllRows'
import { listStores, type Store } from '@/core/api/stores'
import { comebacks } from '@/core/async/comebacks'
import { isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from './user'

/** The store and, for each store, the display that a merchant chose last. */
interface ContextSelection {
  storeId: number | null
  devices: Record<string, number>
}

/**
 * Anything but a record is absent. A store id that is missing, 0 or not a number becomes null.
 */
function readSelection(value: unknown): ContextSelection | null {
  if (!isRecord(value)) return null
  return {
    storeId: Number(value.storeId) || null,
    devices: isRecord(value.devices) ? (value.devices as Record<string, number>) : {},
  }
}

/** Something added or edited while a list was under way. */
interface Change {
  /**
   * Rises with each recorded change, so a load can tell which ones came after it began.
   */
  number: number
  /**
   * With the device id, tells a removal which recorded changes to throw away.
   */
  storeId: number
  deviceId?: number
  /**
   * May run twice, first on the present lists and again on a fresh answer, so it has to look up
   * the state each time it runs.
   */
  apply: () => void
}

interface LoadOptions {
  silent?: boolean
}

export const useContextStore = defineStore('context', () => {
  const user = useUserStore()
  const userId = computed(() => user.userInfo?.id)
  // Made anew for each use, as the key changes with the user; without a user it ends in 0.
  const selection = () => storedRecord({ key: userKey('tarvo-context', userId.value), read: readSelection })

  const stores = ref<Store[]>([])
  const storesLoaded = ref(false)
  const storesLoading = ref(false)
  const storesError = ref(false)
  /** Why they could not be read. */
  const storesFailure = shallowRef<unknown>(null)
  const devicesByStore = ref<Record<number, Device[]>>({})
  const devicesLoaded = ref<Record<number, boolean>>({})
  const devicesError = ref<Record<number, boolean>>({})
  const currentStoreId = ref<number | null>(null)
  const chosenDevices = ref<Record<string, number>>({})

  const currentStore = computed(() => stores.value.find(({ id }) => id === currentStoreId.value) ?? null)
  const currentDevices = computed(() => devicesByStore.value[currentStoreId.value ?? 0] ?? [])
  // The display chosen for this store if it is still in the list, else the first, else null. With
  // 31 chosen among 30 and 31 this is 31; once 31 is gone it is 30, though the choice itself stays
  // stored.
  const currentDeviceId = computed(() => {
    const chosen = chosenDevices.value[String(currentStoreId.value)]
    return currentDevices.value.find(({ id }) => id === chosen)?.id ?? currentDevices.value[0]?.id ?? null
  })
  const currentDevice = computed(
    () => currentDevices.value.find(({ id }) => id === currentDeviceId.value) ?? null,
  )
  const allDevices = computed(() => Object.values(devicesByStore.value).flat())

  // The newest load of a list is the only one that counts.
  let storesTurn = 0
  // One entry for each loadStores call that is waiting; endStoresLoad resumes them together.
  const awaitingStores: (() => void)[] = []
  // Counters only rise and are not cleared, even by a reset. Starting again at 1 would let an old
  // load with turn 1 pass for the newest.
  const deviceTurns: Record<number, number> = {}
  const nextDevicesTurn = (storeId: number) => (deviceTurns[storeId] = (deviceTurns[storeId] ?? 0) + 1)

  // What was added or edited while a list was under way is missing in its answer, and is put on top of it.
  let loadsUnderWay = 0
  let changes: Change[] = []
  let changeCount = 0

  // Applies an edit at once, and records it for replay only while some load is under way.
  function change(subject: Omit<Change, 'number' | 'apply'>, apply: () => void): void {
    apply()
    if (loadsUnderWay > 0) changes.push({ ...subject, number: ++changeCount, apply })
  }

  /** Collects all pages and shows them, unless the load no longer counts by then. */
  async function loadAll<T>(
    request: PageRequest<T>,
    isCurrent: () => boolean,
    show: (list: T[]) => void,
    settle: () => void = () => {},
  ): Promise<void> {
    // Edits up to this number were made before the request, so they are not replayed on its
    // answer.
    const changesBefore = changeCount
    loadsUnderWay++
    try {
      const list = await readAllRows(request, isCurrent)
      if (!isCurrent()) return
      show(list)
      // After show, which replaces the lists and would wipe these edits out.
      for (const { number, apply } of changes) if (number > changesBefore) apply()
      // Comes after the replay: a store that was just added and selected is not in the answer
      // itself, and the selection would otherwise jump to the first store.
      settle()
    } finally {
      // Another load that is still open may need the recorded edits, so only the last one to end
      // clears them. This holds for failed and outdated loads too.
      if (--loadsUnderWay === 0) changes = []
    }
  }

  function saveSelection(): void {
    selection().write({ storeId: currentStoreId.value, devices: chosenDevices.value })
  }

  // Falls back to the first store, or to null when there are none, and saves in either case. Call
  // it after the list of stores has changed.
  function keepSelectionValid(): void {
    if (!currentStore.value) currentStoreId.value = stores.value[0]?.id ?? null
    saveSelection()
  }

  function dropDevices(storeId: number): void {
    // Makes a load of these displays outdated, so that its answer does not bring the store's
    // entries back.
    nextDevicesTurn(storeId)
    for (const byStore of [devicesByStore, devicesLoaded, devicesError]) {
      const { [storeId]: _, ...others } = byStore.value
      byStore.value = others
    }
  }

  function showDevices(storeId: number, devices: Device[]): void {
    devicesByStore.value[storeId] = devices
    devicesLoaded.value[storeId] = true
    devicesError.value[storeId] = false
  }

  function showStores(list: Store[]): void {
    stores.value = list
    storesError.value = false
    const known = new Set(list.map(({ id }) => id))
    for (const storeId of Object.keys(devicesByStore.value).map(Number)) {
      // Stores that the service no longer lists lose their displays, or allDevices would still
      // count them.
      if (!known.has(storeId)) dropDevices(storeId)
    }
    for (const store of list) showDevices(store.id, Array.isArray(store.devices) ? store.devices : [])
    storesLoaded.value = true
  }

  /** Whoever asks while a load is under way waits for it, or for the newer one that takes its place. */
  async function loadStores(force = false, options: LoadOptions = {}): Promise<Store[]> {
    if (storesLoaded.value && !force) return stores.value
    if (force || !storesLoading.value) void requestStores(options)
    // requestStores pauses at its first await before it can end the load, so this entry is in the
    // list in time. A failed load resumes callers as well: they get the stores known so far and
    // find the failure in storesError.
    await new Promise<void>((resume) => awaitingStores.push(resume))
    return stores.value
  }

  async function requestStores({ silent }: LoadOptions): Promise<void> {
    const turn = ++storesTurn
    storesLoading.value = true
    const isCurrent = () => turn === storesTurn
    try {
      const request: PageRequest<Store> = (page) => listStores(page, { silent })
      // At once, so that no screen is drawn with stores and none chosen.
      await loadAll(request, isCurrent, showStores, keepSelectionValid)
    } catch (failure) {
      // The failure of an outdated load says nothing about the newer one.
      if (isCurrent()) {
        storesError.value = true
        storesFailure.value = failure
      }
    }
    // An outdated load leaves the waiting callers to the one that replaced it.
    if (isCurrent()) endStoresLoad()
  }

  function endStoresLoad(): void {
    storesLoading.value = false
    for (const resume of awaitingStores.splice(0)) resume()
  }

  // Without a store id the answer is empty and nothing is requested. Unlike loadStores, each call
  // that gets past the loaded check sends its own request, and an outdated one returns what is
  // known when it ends. Failures set devicesError and keep the old list.
  async function loadDevices(
    storeId: number | null | undefined,
    force = false,
    { silent }: LoadOptions = {},
  ): Promise<Device[]> {
    if (!storeId) return []
    const known = () => devicesByStore.value[storeId] ?? []
    if (devicesLoaded.value[storeId] && !force) return known()
    const turn = nextDevicesTurn(storeId)
    const owner = userId.value
    const isCurrent = () => turn === deviceTurns[storeId] && owner === userId.value
    try {
      const request: PageRequest<Device> = (page) => listDevices({ storeId, ...page }, { silent })
      await loadAll(request, isCurrent, (devices) => showDevices(storeId, devices))
    } catch {
      if (isCurrent()) devicesError.value[storeId] = true
    }
    return known()
  }

  function selectStore(storeId: number): void {
    if (!stores.value.some(({ id }) => id === storeId)) return
    currentStoreId.value = storeId
    saveSelection()
  }

  // Remembers the display without checking that it exists, as currentDeviceId falls back by
  // itself. The current store stays as it is.
  function selectDevice(storeId: number, deviceId: number): void {
    chosenDevices.value[String(storeId)] = deviceId
    saveSelection()
  }

  function upsertStore(store: Store, select = false): void {
    change({ storeId: store.id }, () => {
      const known = stores.value.some(({ id }) => id === store.id)
      stores.value = put(stores.value, store)
      // Displays that are already listed stay; those in the store record are used only where there
      // is no list yet. For a new store they count as complete, so loadDevices does not ask for
      // them.
      if (!devicesByStore.value[store.id]) {
        devicesByStore.value[store.id] = Array.isArray(store.devices) ? store.devices : []
        if (!known) devicesLoaded.value[store.id] = true
      }
    })
    // Outside the recorded change, so that a replay does not undo a selection made since.
    if (select || currentStoreId.value === null) currentStoreId.value = store.id
    saveSelection()
  }

  /** A load under way was asked before the removal, so its answer must not bring anything back. */
  function dropStoresLoad(): void {
    // Advancing the turn makes the open request outdated, and it will then no longer resume its
    // callers. That has to happen here, or they would wait forever.
    storesTurn++
    endStoresLoad()
  }

  function removeStore(storeId: number): void {
    dropStoresLoad()
    // Edits of this store and its displays go too, as a load of another store's displays would
    // otherwise replay them.
    changes = changes.filter((made) => made.storeId !== storeId)
    stores.value = stores.value.filter(({ id }) => id !== storeId)
    dropDevices(storeId)
    const { [String(storeId)]: _, ...others } = chosenDevices.value
    chosenDevices.value = others
    keepSelectionValid()
  }

  function upsertDevice(device: Device): void {
    const { storeId } = device
    if (!storeId) return
    change({ storeId, deviceId: device.id }, () => {
      // Looked up before the loop takes the display out of its former store, so that a move with a
      // partial record keeps the other fields.
      const before = allDevices.value.find(({ id }) => id === device.id)
      for (const [otherId, devices] of Object.entries(devicesByStore.value)) {
        if (Number(otherId) !== storeId) {
          devicesByStore.value[Number(otherId)] = devices.filter(({ id }) => id !== device.id)
        }
      }
      devicesByStore.value[storeId] = put(devicesByStore.value[storeId] ?? [], { ...before, ...device })
    })
  }

  function removeDevice(deviceId: number): void {
    dropStoresLoad()
    changes = changes.filter((made) => made.deviceId !== deviceId)
    for (const storeId of Object.keys(devicesByStore.value).map(Number)) {
      // A load of this store's displays may have been asked before the removal and still contain
      // the display.
      nextDevicesTurn(storeId)
      devicesByStore.value[storeId] = (devicesByStore.value[storeId] ?? []).filter(
        ({ id }) => id !== deviceId,
      )
    }
  }

  function reset(): void {
    dropStoresLoad()
    // Covers every store whose displays were ever asked for, including those that have no list
    // yet.
    for (const storeId of Object.keys(deviceTurns).map(Number)) nextDevicesTurn(storeId)
    stores.value = []
    storesLoaded.value = false
    storesError.value = false
    devicesByStore.value = {}
    devicesLoaded.value = {}
    devicesError.value = {}
    const { storeId, devices } = selection().read() ?? { storeId: null, devices: {} }
    currentStoreId.value = storeId
    chosenDevices.value = devices
  }

  reset()
  // Runs within the change of user itself. Later, saveSelection could write the former merchant's
  // choice under the new user's key.
  watch(userId, reset, { flush: 'sync' })
  // Whatever form waits for the stores goes on by itself.
  watch(comebacks, () => {
    // Forced, as an earlier list may still count as loaded although the last attempt failed.
    if (storesError.value && !storesLoading.value) void loadStores(true, { silent: true })
  })

  return {
    stores,
    storesLoaded,
    storesLoading,
    storesError,
    storesFailure,
    devicesByStore,
    devicesLoaded,
    devicesError,
    currentStoreId,
    currentStore,
    currentDevices,
    currentDeviceId,
    currentDevice,
    allDevices,
    loadStores,
    loadDevices,
    selectStore,
    selectDevice,
    upsertStore,
    removeStore,
    upsertDevice,
    removeDevice,
    reset,
  }
})

/** The newer record over the older one in its place, or first in the list when it is new. */
function put<T extends { id: number }>(list: T[], record: T): T[] {
  // Merged field by field: { id: 4, name: 'B' } over { id: 4, name: 'A', devices: [] } keeps the
  // devices and takes the name B. The order of known records stays.
  return list.some(({ id }) => id === record.id)
    ? list.map((old) => (old.id === record.id ? { ...old, ...record } : old))
    : [record, ...list]
}
