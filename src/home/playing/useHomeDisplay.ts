import { computed, nextTick, onDeactivated, ref, shallowRef, watch } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { readingClock } from '@/core/async/readingClock'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getDeviceScheduleSummary } from '@/playback/api'
import { hasPassed, NOTHING_PLANNED, summaryOfDevice, type HomeDeviceSummary } from './currentAd'
import { overviewState } from './overviewState'
import { useDisplayReports } from './useDisplayReports'

const PAUSE = 15_000
const silent = { silent: true }

/** What the next pass reads anew, each with all that comes after it. */
type Scope = 'stores' | 'devices' | 'display'

/** What the chosen display plays, kept fresh while the page is seen. */
export function useHomeDisplay() {
  const context = useContextStore()
  const user = useUserStore()

  const summary = shallowRef<HomeDeviceSummary | null>(null)
  const hasSummaryFailed = ref(false)
  const hasDevicesFailed = ref(false)
  const { now, isOutdated, look, stamp } = readingClock()
  const reports = useDisplayReports()

  const storeId = computed(() => context.currentStore?.id ?? null)
  const deviceId = computed(() => context.currentDeviceId)

  let scope: Scope = 'stores'
  /** The pass that is reading the stores. It goes on with whatever is chosen by then. */
  let storesPass: (() => boolean) | null = null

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
    await Promise.all([loadSummary(device, isWanted), reports.read([device], isWanted)])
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

  // Whoever comes back to the page finds the stores as they are then.
  onDeactivated(() => (scope = 'stores'))

  watch([storeId, deviceId], ([store], [storeBefore]) => {
    hasDevicesFailed.value = false
    hasSummaryFailed.value = false
    if (storesPass?.()) return
    if (scope !== 'stores') scope = store === storeBefore ? 'display' : 'devices'
    void refresh()
  })
  watch(
    () => user.userInfo?.id,
    () => (summary.value = null),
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
        isStopPending: context.currentDevice?.delivery?.stopPending === true,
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
    reports,
    isReloading,
    reload,
  }
}
