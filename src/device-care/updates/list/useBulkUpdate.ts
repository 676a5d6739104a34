import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { deviceName } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { isUnclear, maintenanceErrorCode } from '../../refusals'
import { noteSilence } from '../../silence'
import type { CareRow } from '../../useCareList'
import { createDeviceAppUpdate } from '../api'
import { canUpdateDevice, isUpdateActive, type DeviceUpdateState } from '../deviceUpdate'
import { updateErrorText } from '../updateWords'

export type UpdateRow = CareRow<DeviceUpdateState>

export interface UpdateBatchResult {
  id: number
  name: string
  /** Why it was not submitted; empty when it was. */
  error: string
}

/** Updates several displays at once, each asked for in turn. */
export function useBulkUpdate(
  rows: Readonly<Ref<readonly UpdateRow[] | null>>,
  refresh: () => Promise<void>,
) {
  const begin = latestWins()
  const isSelecting = ref(false)
  const selectedIds = ref<ReadonlySet<number>>(new Set())
  /** What was confirmed, while it runs: the displays that were asked are no longer among the targets. */
  const confirmed = shallowRef<readonly UpdateRow[]>()
  const results = shallowRef<readonly UpdateBatchResult[]>([])

  const selected = computed(() => (rows.value ?? []).filter(({ id }) => selectedIds.value.has(id)))
  const targets = computed(() => confirmed.value ?? selected.value)
  const isRunning = computed(() => confirmed.value !== undefined)

  watch(rows, (known) => {
    const ready = (known ?? []).filter(({ id, state }) => selectedIds.value.has(id) && canUpdateDevice(state))
    selectedIds.value = new Set(ready.map(({ id }) => id))
  })

  function select(listed: readonly UpdateRow[], isSelected = true): void {
    const ids = new Set(selectedIds.value)
    for (const { id, state } of listed) {
      if (isSelected && canUpdateDevice(state)) ids.add(id)
      else ids.delete(id)
    }
    selectedIds.value = ids
  }
  function start(): void {
    isSelecting.value = true
    results.value = []
  }
  function stop(): void {
    isSelecting.value = false
    selectedIds.value = new Set()
  }

  async function run(): Promise<void> {
    const asked = selected.value
    if (isRunning.value || !asked.length) return
    const isCurrent = begin()
    confirmed.value = asked
    const isSilent = noteSilence()
    /** Null for a success; who is missing was not asked any more. */
    const failures = new Map<number, unknown>()
    for (const { id, state } of asked) {
      const failure: unknown = await createDeviceAppUpdate(id, state.latest?.releaseId ?? '').then(
        () => null,
        (reason: unknown) => reason,
      )
      if (!isCurrent()) return
      failures.set(id, failure)
      if (isSilent(failure === null || !isUnclear(failure))) break
    }
    await refresh()
    if (!isCurrent()) return
    const underWay = new Set(rows.value?.filter(({ state }) => isUpdateActive(state)).map(({ id }) => id))
    results.value = asked.map(({ id, device }) => {
      const failure = failures.get(id)
      const hasArrived = failure === null || (isUnclear(failure) && underWay.has(id))
      const code = failures.has(id) ? maintenanceErrorCode(failure) : 'unknown'
      return {
        id,
        name: deviceName(device),
        error: hasArrived ? '' : updateErrorText(code),
      }
    })
    confirmed.value = undefined
    stop()
  }

  return { isSelecting, selectedIds, targets, isRunning, results, select, start, stop, run }
}

export type BulkUpdate = ReturnType<typeof useBulkUpdate>
