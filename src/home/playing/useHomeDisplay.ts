import { computed, nextTick, onDeactivated, ref, shallowRef, watch } from 'vue'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { readingClock } from '@/core/async/readingClock'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getDeviceScheduleSummary, listDeviceSchedules } from '@/playback/api'
import {
  findPlayingSchedule,
  hasPassed,
  hasPendingDelivery,
  NOTHING_PLANNED,
  summaryOfDevice,
  type HomeDeviceSummary,
  type PlayingReport,
} from './currentAd'
import { overviewState } from './overviewState'

const PAUSE = 15_000
const silent = { silent: true }

/** What the next pass reads anew, each with all that comes after it. */
type Scope = 'stores' | 'devices' | 'display'

type ByDisplay<T> = ReadonlyMap<number, T | null>

/** What the chosen display plays, kept fresh while the page is seen. */
export function useHomeDisplay() {
  const context = useContextStore()
  const user = useUserStore()

  const summary = shallowRef<HomeDeviceSummary | null>(null)
  const hasSummaryFailed = ref(false)
  const hasDevicesFailed = ref(false)
  const { now, isOutdated, look, stamp } = readingClock()
  /** Whether new content is on its way to a display, and what each last reported; null where nobody knows. */
  const contentPending = shallowRef<ByDisplay<boolean>>(new Map())
  const playing = shallowRef<ByDisplay<PlayingReport>>(new Map())

  const storeId = computed(() => context.currentStore?.id ?? null)
  const deviceId = computed(() => context.currentDeviceId)

  let scope: Scope = 'stores'
  /** The pass that is reading the stores. It goes on with whatever is chosen by then. */
  let storesPass: (() => boolean) | null = null

  async function loadDeliveries(ids: readonly number[], isWanted: () => boolean): Promise<void> {
    await inGroups(ids, async (id) => {
      if (!isWanted()) return
      const answer = await listDeviceSchedules(id, silent).catch(() => null)
      if (!isWanted()) return
      const schedules = answer && answer.data
      contentPending.value = new Map(contentPending.value).set(id, schedules && hasPendingDelivery(schedules))
      playing.value = new Map(playing.value).set(id, schedules && findPlayingSchedule(schedules))
    })
  }

  async function loadSummary(id: number, isWanted: () => boolean): Promise<void> {
    const answer = await getDeviceScheduleSummary(id, silent).catch(() => null)
    if (!isWanted()) return
    hasSummaryFailed.value = answer === null
    if (answer) summary.value = summaryOfDevice(id, answer.data)
  }

  async function loadStores(isCurrent: () => boolean): Promise<void> {
    storesPass = isCurrent
    await context.loadStores(true, silent)
    // The watcher of what is chosen runs before that, and leaves it to this pass, which asks on without waiting.
    void nextTick(() => {
      if (storesPass === isCurrent) storesPass = null
    })
  }

  async function load(isCurrent: () => boolean, wanted: Scope): Promise<void> {
    let hasFreshDevices = wanted === 'display'
    if (wanted === 'stores' || !context.storesLoaded || context.storesError) {
      await loadStores(isCurrent)
      if (!isCurrent() || !context.storesLoaded) return
      // They bring their displays along.
      hasFreshDevices = !context.storesError
    }
    const store = storeId.value
    if (store === null) return
    if (!hasFreshDevices) {
      await context.loadDevices(store, true, silent)
      // A display that is gone makes way for another, whose own pass begins now.
      await nextTick()
      if (!isCurrent()) return
    }
    hasDevicesFailed.value = !hasFreshDevices && context.devicesError[store] === true

    const device = deviceId.value
    if (device === null) {
      summary.value = null
      hasSummaryFailed.value = false
      return
    }
    const isWanted = () => isCurrent() && deviceId.value === device
    await Promise.all([loadSummary(device, isWanted), loadDeliveries([device], isWanted)])
  }

  const refresh = pollWhileSeen(async (isCurrent) => {
    const wanted = scope
    scope = 'devices'
    look()
    await load(isCurrent, wanted)
    if (isCurrent()) stamp()
  }, PAUSE)

  /** The merchant asked, and the button tells that it was heard. */
  const isReloading = ref(false)
  async function reload(): Promise<void> {
    scope = 'stores'
    isReloading.value = true
    await refresh()
    isReloading.value = false
  }

  const beginPanel = latestWins()
  /** For the list of the store's displays, while it is open. */
  async function followStoreDeliveries(isOpen: boolean): Promise<void> {
    const isCurrent = beginPanel()
    if (!isOpen) return
    const store = storeId.value
    const ids = context.currentDevices.map(({ id }) => id)
    await loadDeliveries(ids, () => isCurrent() && storeId.value === store)
  }

  onDeactivated(() => {
    beginPanel()
    // Whoever comes back to the page finds the stores as they are then.
    scope = 'stores'
  })

  watch([storeId, deviceId], ([store], [storeBefore]) => {
    hasDevicesFailed.value = false
    hasSummaryFailed.value = false
    if (storesPass?.()) return
    if (scope !== 'stores') scope = store === storeBefore ? 'display' : 'devices'
    void refresh()
  })
  watch(
    () => user.userInfo?.id,
    () => {
      // A display may be bound again to another account: its former merchant's ad is nobody else's to see.
      contentPending.value = new Map()
      playing.value = new Map()
      summary.value = null
    },
    { flush: 'sync' },
  )

  /** What is planned for the chosen display, unless nobody knows. */
  const known = computed(() => {
    const held = summary.value?.deviceId === deviceId.value ? summary.value : null
    return held && !(isOutdated.value && hasPassed(held.view, now.value)) ? held.view : null
  })
  const hasFailed = computed(() => hasDevicesFailed.value || hasSummaryFailed.value)

  return {
    state: computed(() =>
      overviewState({
        storesLoaded: context.storesLoaded,
        storesFailed: context.storesError,
        storeCount: context.stores.length,
        hasStore: storeId.value !== null,
        devicesLoaded: context.devicesLoaded[storeId.value ?? 0] === true,
        devicesFailed: context.devicesError[storeId.value ?? 0] === true,
        hasDisplay: deviceId.value !== null,
        kind: known.value?.kind ?? null,
        isStale: hasFailed.value,
        hasSummaryFailed: hasSummaryFailed.value,
      }),
    ),
    /** The last refresh failed, and what stands on the page is from an earlier one. */
    hasRefreshFailed: computed(
      () =>
        context.storesLoaded &&
        (context.storesError || hasDevicesFailed.value || (hasSummaryFailed.value && known.value !== null)),
    ),
    /** Nobody knows what the display does now. */
    isStale: computed(() => hasFailed.value || isOutdated.value),
    view: computed(() => known.value ?? NOTHING_PLANNED),
    utcOffsetMinutes: computed(() => summary.value?.utcOffsetMinutes ?? 0),
    now,
    contentPending,
    playing,
    isReloading,
    reload,
    followStoreDeliveries,
  }
}
