import { ref, shallowRef } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { MAX_TASK_ITEMS } from '@/playback/works/playlist'
import { isAwaited, readWorks } from '@/playback/works/readWorks'
import type { PlacedDevice } from '../display/useDisplay'
import { missingWorkText } from '../display/workNotes'
import type { Content } from '../form/useContent'
import type { ByWork } from '../form/useTaskForm'
import type { Problem } from '../submission/useProblem'
import { firstWorkIds, type TaskEntry } from './entry'
import type { TaskDraft } from './taskDraft'
import type { KeptInput } from './useKeptInput'
import type { TargetTask } from './useTargetTask'

interface Beginning {
  entry: TaskEntry
  content: Content
  target: TargetTask
  keptInput: KeptInput
  problem: Problem
}

/** Works that may still come, with what was set for them. */
interface Awaited {
  ids: readonly number[]
  seconds: ByWork
  plays: ByWork
}

const NONE: Awaited = { ids: [], seconds: {}, plays: {} }

/** Fills the page from its address and from what an earlier visit left. What fails keeps nothing else away. */
export function useEntry({ entry, content, target, keptInput, problem }: Beginning) {
  const { works, form, picker } = content
  const awaited = shallowRef(NONE)
  const isLoading = ref(false)
  /** The merchant comes from making a new work, which is there whatever becomes of the task. */
  const isResultSaved = ref(false)
  const begin = latestWins()

  /** The merchant goes on with choosing works where they left for a new one. */
  async function open(device: PlacedDevice): Promise<void> {
    const kept = keptInput.open(entry.flow, device)
    const { draft = null, resultId, wasPicking = false } = typeof kept === 'object' ? kept : {}
    if (draft) restore(draft)
    target.begin(draft?.intent ?? entry.intent, wantedTask(entry, draft))
    isResultSaved.value = resultId !== undefined

    if (kept === 'expired' || kept === 'moved') {
      return problem.note(t(kept === 'moved' ? 'nt.deviceMoved' : 'nt.flowExpired'), 'media')
    }
    const ids = firstWorkIds(entry, { selectedIds: draft?.selectedIds, resultId })
    if (ids.length > MAX_TASK_ITEMS) return problem.note(t('nt.maxItems'), 'media')
    const isComplete = await addWorks(ids)
    if (isComplete && (wasPicking || (entry.picks && !ids.length))) picker.isShown = true
  }

  function restore({ name, startMode, endMode, startAt, endAt, seconds, plays, keyword, filter }: TaskDraft) {
    Object.assign(form, { name, startMode, endMode, startAt, endAt })
    awaited.value = { ids: [], seconds, plays }
    Object.assign(picker.gallery, { wq: keyword, wf: filter })
  }

  /** True when all of them are there; from then on the input is kept. */
  async function addWorks(ids: readonly number[]): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = ids.length > 0
    const found = await readWorks(ids)
    if (!isCurrent()) return false
    isLoading.value = false
    const { seconds, plays } = awaited.value
    form.seconds = { ...seconds, ...form.seconds }
    form.plays = { ...plays, ...form.plays }
    content.take([...works.value, ...found.works])
    const later = found.missing.filter(isAwaited).map(({ id }) => id)
    awaited.value = later.length ? { ids: later, seconds, plays } : NONE
    const [missing] = found.missing
    if (!missing) {
      problem.clear('media')
      return keptInput.keep()
    }
    problem.note(missingWorkText(missing), 'media')
    return false
  }

  /** True when nothing that the merchant came with is missing any more. */
  async function retry(): Promise<boolean> {
    const { ids } = awaited.value
    return !ids.length || addWorks(ids)
  }

  /** The merchant's own choice stands for everything that was to be played before. */
  function pick(picked: Ad[]): void {
    begin()
    isLoading.value = false
    awaited.value = NONE
    content.take(picked)
    problem.clear('media')
    void keptInput.keep()
  }

  return { awaited, isLoading, isResultSaved, open, retry, pick }
}

function wantedTask({ scheduleId, choosesTask }: TaskEntry, draft: TaskDraft | null) {
  if (draft) {
    const { scheduleId, position, planToken } = draft
    return scheduleId ? { scheduleId, position, planToken } : null
  }
  if (scheduleId) return { scheduleId }
  return choosesTask ? 'first' : null
}
