import { ref } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { MAX_TASK_ITEMS } from '@/playback/works/playlist'
import type { PlacedDevice } from '../display/useDisplay'
import { useComingWorks } from '../form/useComingWorks'
import type { Content } from '../form/useContent'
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

/** Fills the page from its address and from what an earlier visit left. What fails keeps nothing else away. */
export function useEntry({ entry, content, target, keptInput, problem }: Beginning) {
  const { picker } = content
  const coming = useComingWorks(content, problem)
  const { awaited, isLoading } = coming
  /** The merchant comes from making a new work, which is there whatever becomes of the task. */
  const isResultSaved = ref(false)
  /** When the merchant left what the page shows, where they come as if to begin anew. */
  const unfinishedSince = ref(0)

  function firstFlow(device: PlacedDevice): string {
    const unfinished = entry.isPlain ? keptInput.findUnfinished(device, entry.name) : undefined
    unfinishedSince.value = unfinished?.since ?? 0
    return unfinished?.flow ?? entry.flow
  }

  /** The merchant goes on with choosing works where they left for a new one. */
  async function open(device: PlacedDevice, flow = firstFlow(device)): Promise<void> {
    const kept = keptInput.open(flow, device)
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

  function restore(draft: TaskDraft): void {
    coming.restore(draft)
    Object.assign(picker.gallery, { wq: draft.keyword, wf: draft.filter })
  }

  /** True when all of them are there; from then on the input is kept. */
  const addWorks = async (ids: readonly number[]) => (await coming.add(ids)) && keptInput.keep()

  /** True when nothing that the merchant came with is missing any more. */
  async function retry(): Promise<boolean> {
    const { ids } = awaited.value
    return !ids.length || addWorks(ids)
  }

  function pick(picked: Ad[]): void {
    coming.pick(picked)
    void keptInput.keep()
  }

  /** Nothing of what was left unfinished. */
  function restart(): void {
    unfinishedSince.value = 0
    isResultSaved.value = false
    content.form.restart()
    target.chooseNew()
    pick([])
  }

  return {
    awaited,
    isLoading,
    isResultSaved,
    unfinishedSince,
    keptForm: coming.keptForm,
    open,
    retry,
    pick,
    restart,
  }
}

function wantedTask({ scheduleId, choosesTask }: TaskEntry, draft: TaskDraft | null) {
  if (draft) {
    const { scheduleId, position, planToken } = draft
    return scheduleId ? { scheduleId, position, planToken } : null
  }
  if (scheduleId) return { scheduleId }
  return choosesTask ? 'first' : null
}
