import { ref, shallowRef, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import type { GalleryState } from '@/creation/gallery/galleryState'
import { MAX_TASK_ITEMS } from '@/playback/works/playlist'
import { readWorks } from '@/playback/works/readWorks'
import type { PlacedDevice } from '../display/useDisplay'
import type { ByWork, TaskForm } from '../form/useTaskForm'
import type { Problem } from '../submission/useProblem'
import { firstWorkIds, type TaskEntry } from './entry'
import type { TaskDraft } from './taskDraft'
import type { KeptInput } from './useKeptInput'
import type { TargetTask } from './useTargetTask'

interface Beginning {
  entry: TaskEntry
  works: Ref<Ad[]>
  form: TaskForm
  gallery: Ref<GalleryState>
  target: TargetTask
  keptInput: KeptInput
  problem: Problem
}

/** Works that may still come, with what was set for them. */
interface Missing {
  ids: readonly number[]
  seconds: ByWork
  plays: ByWork
}

const NONE: Missing = { ids: [], seconds: {}, plays: {} }

/** Fills the page from its address and from what an earlier visit left. What fails keeps nothing else away. */
export function useEntry({ entry, works, form, gallery, target, keptInput, problem }: Beginning) {
  const { t } = useI18n()
  const missing = shallowRef(NONE)
  /** The merchant comes from making a new work, which is there whatever becomes of the task. */
  const isResultSaved = ref(false)
  const begin = latestWins()

  /** True when the merchant goes on with choosing works. */
  async function open(device: PlacedDevice): Promise<boolean> {
    const kept = keptInput.open(entry.flow, device)
    const { draft = null, resultId, wasPicking = false } = typeof kept === 'object' ? kept : {}
    if (draft) restore(draft)
    target.begin(draft?.intent ?? entry.intent, wantedTask(entry, draft))
    isResultSaved.value = resultId !== undefined

    if (kept === 'expired' || kept === 'moved') {
      problem.note(t(kept === 'moved' ? 'nt.deviceMoved' : 'nt.flowExpired'), 'media')
      return false
    }
    const ids = firstWorkIds(entry, { selectedIds: draft?.selectedIds, resultId })
    if (ids.length > MAX_TASK_ITEMS) {
      problem.note(t('nt.maxItems'), 'media')
      return false
    }
    return (await addWorks(ids)) && (wasPicking || (entry.picks && !ids.length))
  }

  function restore({ name, startMode, endMode, startAt, endAt, seconds, plays, keyword, filter }: TaskDraft) {
    Object.assign(form, { name, startMode, endMode, startAt, endAt })
    missing.value = { ids: [], seconds, plays }
    gallery.value = { ...gallery.value, wq: keyword, wf: filter }
  }

  /** True when all of them are there; from then on the input is kept. */
  async function addWorks(ids: readonly number[]): Promise<boolean> {
    const isCurrent = begin()
    const found = await readWorks(ids)
    if (!isCurrent()) return false
    const { seconds, plays } = missing.value
    works.value = [...works.value, ...found.works]
    form.seconds = { ...seconds, ...form.seconds }
    form.plays = { ...plays, ...form.plays }
    form.ensureDefaults()
    missing.value = found.awaitedIds.length ? { ids: found.awaitedIds, seconds, plays } : NONE
    if (!found.isIncomplete) return keptInput.keep()
    problem.note(t('creator.readFailed'), 'media')
    return false
  }

  async function retry(): Promise<void> {
    problem.clear()
    await addWorks(missing.value.ids)
  }

  /** The merchant's own choice stands for everything that was to be played before. */
  function pick(picked: Ad[]): void {
    begin()
    missing.value = NONE
    works.value = picked
    form.ensureDefaults()
    problem.clear('media')
    void keptInput.keep()
  }

  return { missing, isResultSaved, open, retry, pick }
}

function wantedTask({ scheduleId, choosesTask }: TaskEntry, draft: TaskDraft | null) {
  if (draft) {
    const { scheduleId, position, planToken } = draft
    return scheduleId ? { scheduleId, position, planToken } : null
  }
  if (scheduleId) return { scheduleId }
  return choosesTask ? 'first' : null
}
