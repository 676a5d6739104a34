import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { readPageState, writePageState } from '@/core/navigation/pageState'
import { asRecord, isId, readEach } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import type { CareRow } from '../useDisplaysCare'
import { lockStatus, type SettingsLock } from './settingsLock'

const KEY = 'deviceSecurityList'

export type LockRow = CareRow<SettingsLock>
export const isSelectable = ({ state }: LockRow) => lockStatus(state) !== 'unsupported'

interface Choice {
  deviceId: number
  /** At which the merchant saw it. */
  revision: number
}

function readChoice(value: unknown): Choice | null {
  const { deviceId, revision } = asRecord(value)
  return isId(deviceId) && Number.isSafeInteger(revision) && Number(revision) >= 0
    ? { deviceId, revision: Number(revision) }
    : null
}

/** The displays that are to get the same passcode. Whoever steps back to the page finds them chosen. */
export function useLockSelection(rows: Readonly<Ref<readonly LockRow[] | null>>, isFixed: () => boolean) {
  const owner = useUserStore().userInfo?.id ?? 0
  const chosen = shallowRef(readEach(readPageState<{ items?: unknown }>(KEY, owner)?.items, readChoice))
  watch(chosen, (items) => writePageState(KEY, owner, { items }))
  const chosenIds = computed(() => new Set(chosen.value.map(({ deviceId }) => deviceId)))

  /** Some were chosen as something else than they are now. */
  const hasDropped = ref(false)
  watch(rows, (known) => {
    if (!known || isFixed()) return
    const revisions = new Map(known.filter(isSelectable).map(({ id, state }) => [id, state.revision]))
    const staying = chosen.value.filter(({ deviceId, revision }) => revisions.get(deviceId) === revision)
    if (staying.length === chosen.value.length) return
    chosen.value = staying
    hasDropped.value = true
  })

  function choose(changed: readonly LockRow[], isChosen: boolean): void {
    hasDropped.value = false
    const ids = new Set(changed.map(({ id }) => id))
    const others = chosen.value.filter(({ deviceId }) => !ids.has(deviceId))
    const added = changed
      .filter(isSelectable)
      .map(({ id, state: { revision } }) => ({ deviceId: id, revision }))
    chosen.value = isChosen ? [...others, ...added] : others
  }

  return { chosen, chosenIds, hasDropped, choose }
}
