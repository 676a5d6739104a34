import { ref, shallowRef } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import type { ApiRequestOptions } from '@/core/http/client'
import { isAwaited, readWorks } from '@/playback/works/readWorks'
import { missingWorkText } from '../display/workNotes'
import type { Problem } from '../submission/useProblem'
import type { KeptForm } from './keptForm'
import type { ChosenWorks } from './useChosenWorks'
import type { ByWork } from './useTaskForm'

/** Works that may still come, with what was set for them. */
interface Awaited {
  ids: readonly number[]
  /** All works in playing order, these among them. */
  order: readonly number[]
  seconds: ByWork
  plays: ByWork
}

const NONE: Awaited = { ids: [], order: [], seconds: {}, plays: {} }

/** What comes late takes its place after the one that it follows, wherever the merchant has put that meanwhile. */
function rejoined(ids: readonly number[], late: readonly number[], order: readonly number[]): number[] {
  const joined = [...ids]
  for (const id of late) {
    const leader = order
      .slice(0, order.indexOf(id))
      .filter((one) => joined.includes(one))
      .at(-1)
    joined.splice(leader === undefined ? 0 : joined.indexOf(leader) + 1, 0, id)
  }
  return joined
}

/** The works that a page was opened with. Those that do not come at once can be tried again. */
export function useComingWorks(
  { works, form, take, dropGone }: ChosenWorks,
  problem: Problem,
  options?: ApiRequestOptions,
) {
  const awaited = shallowRef(NONE)
  const isLoading = ref(false)
  const begin = latestWins()

  const chosenIds = () => works.value.map(({ id }) => id)

  /** What an earlier visit left, but for the works: those are still to be added. */
  function restore({ name, startMode, endMode, startAt, endAt, seconds, plays }: KeptForm): void {
    Object.assign(form, { name, startMode, endMode, startAt, endAt })
    awaited.value = { ...NONE, seconds, plays }
  }

  /** What a later visit needs, with the works that are still to come. */
  function keptForm(): KeptForm {
    const { name, startMode, endMode, startAt, endAt } = form
    const { ids, order, seconds, plays } = awaited.value
    return {
      selectedIds: rejoined(chosenIds(), ids, order),
      name,
      startMode,
      endMode,
      startAt,
      endAt,
      seconds: { ...seconds, ...form.seconds },
      plays: { ...plays, ...form.plays },
    }
  }

  /** True when all of them are there. */
  async function add(ids: readonly number[]): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = ids.length > 0
    const found = await readWorks(ids, options)
    if (!isCurrent()) return false
    isLoading.value = false
    const { seconds, plays } = awaited.value
    const order = awaited.value.order.length ? awaited.value.order : [...chosenIds(), ...ids]
    form.seconds = { ...seconds, ...form.seconds }
    form.plays = { ...plays, ...form.plays }
    const all = new Map([...works.value, ...found.works].map((work) => [work.id, work]))
    const late = found.works.map(({ id }) => id)
    take(rejoined(chosenIds(), late, order).flatMap((id) => all.get(id) ?? []))
    const later = found.missing.filter(isAwaited).map(({ id }) => id)
    awaited.value = later.length ? { ids: later, order, seconds, plays } : NONE
    const [missing] = found.missing
    if (missing) problem.note(missingWorkText(missing), 'media')
    else problem.clear('media')
    return !missing
  }

  /** The service could not take them all: those that are gone by now leave. */
  async function lookAgain(): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    await dropGone()
    if (isCurrent()) isLoading.value = false
  }

  /** The merchant's own choice stands for everything that was to be played before. */
  function pick(picked: Ad[]): void {
    begin()
    isLoading.value = false
    awaited.value = NONE
    take(picked)
    problem.clear('media')
  }

  return { awaited, isLoading, restore, keptForm, add, lookAgain, pick }
}

export type ComingWorks = ReturnType<typeof useComingWorks>
