import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { readPageState, writePageState } from '@/core/navigation/pageState'
import { readEach } from '@/core/records'
import { stableStringify } from '@/core/stableStringify'
import { useUserStore } from '@/core/stores/user'

interface Rules<Row, Choice> {
  /** What the choice is called in the page's place in the history. */
  key: string
  rows: Readonly<Ref<readonly Row[] | null>>
  read: (value: unknown) => Choice | null
  /** What is kept of a display, as the merchant saw it. Null for one that cannot be chosen. */
  choiceOf: (row: Row) => Choice | null
  /** Something goes on with the choice, which stays as it is. */
  isFixed?: () => boolean
}

/** The displays that are to get the same. Whoever steps back to the page finds them chosen. */
export function useChosenDisplays<Row extends { id: number }, Choice extends { deviceId: number }>({
  key,
  rows,
  read,
  choiceOf,
  isFixed = () => false,
}: Rules<Row, Choice>) {
  const owner = useUserStore().userInfo?.id ?? 0
  const kept = readPageState<{ items?: unknown }>(key, owner)
  const chosen = shallowRef<readonly Choice[]>(readEach(kept?.items, read))
  watch(chosen, (items) => writePageState(key, owner, { items }))
  const chosenIds = computed(() => new Set(chosen.value.map(({ deviceId }) => deviceId)))
  const choicesOf = (listed: readonly Row[]) => listed.flatMap((row) => choiceOf(row) ?? [])

  /** Some were chosen as something else than they are now. */
  const hasDropped = ref(false)
  watch(rows, (known) => {
    if (!known || isFixed()) return
    const current = new Set(choicesOf(known).map(stableStringify))
    const staying = chosen.value.filter((choice) => current.has(stableStringify(choice)))
    if (staying.length === chosen.value.length) return
    chosen.value = staying
    hasDropped.value = true
  })

  function choose(listed: readonly Row[], isChosen: boolean): void {
    hasDropped.value = false
    const ids = new Set(listed.map(({ id }) => id))
    const others = chosen.value.filter(({ deviceId }) => !ids.has(deviceId))
    chosen.value = isChosen ? [...others, ...choicesOf(listed)] : others
  }

  return {
    chosen,
    chosenIds,
    hasDropped,
    choose,
    countIn: (listed: readonly Row[]) => listed.filter(({ id }) => chosenIds.value.has(id)).length,
  }
}
