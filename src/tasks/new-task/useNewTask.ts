import { computed } from 'vue'
import { useRoute, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { MAX_TASK_ITEMS } from '@/playback/works/playlist'
import { useDisplay } from '../display/useDisplay'
import { useContent } from '../form/useContent'
import { useInsertion } from '../insert/useInsertion'
import { useExit } from '../submission/useExit'
import { useProblem } from '../submission/useProblem'
import { useSubmission } from '../submission/useSubmission'
import { readEntry } from './entry'
import type { TaskDraft } from './taskDraft'
import { useEntry } from './useEntry'
import { useKeptInput } from './useKeptInput'
import { usePublication } from './usePublication'
import { useTargetTask } from './useTargetTask'

/** Works on their way to one display: as a task of their own, or into one that it has. */
export function useNewTask() {
  const { params, query } = useRoute()
  const context = useContextStore()
  // The address changes when everything is there; what it was opened with stays.
  const deviceId = Number(params.id)
  const entry = readEntry(query, t('nt.defaultName'))

  const display = useDisplay(deviceId)
  const { device } = display
  const content = useContent(device, entry.name)
  const problem = useProblem()
  const exit = useExit()
  const target = useTargetTask(deviceId, problem)
  const keptInput = useKeptInput(readInput, device, exit)
  const beginning = useEntry({ entry, content, target, keptInput, problem })

  const submission = useSubmission({ deviceId }, exit, content)
  const publication = usePublication({ device, content, problem, submission })
  const insertion = useInsertion({ device, content, target, problem, submission })

  const isPlanning = computed(() => publication.isPlanning.value || insertion.isChecking.value)
  const state = {
    isNew: computed(() => target.intent.value === 'new'),
    isPlanning,
    isBusy: computed(() => isPlanning.value || submission.busy.isBusy.value),
    /** The merchant made a work for this task, and must know that it is safe whatever became of the task. */
    isWorkWaiting: computed(() => {
      const isStuck = problem.text.value || submission.impact.refusal.value || submission.isUnsettled.value
      return beginning.isResultSaved.value && Boolean(isStuck)
    }),
  }

  function readInput(): TaskDraft {
    const { wq: keyword, wf: filter } = content.picker.gallery
    return {
      ...beginning.keptForm(),
      keyword,
      filter,
      intent: target.intent.value,
      ...target.kept.value,
      isDone: submission.busy.isBusy.value,
    }
  }

  /** Where a new work is made. The last place stays free for it. */
  function leaveToCreate(route: RouteLocationRaw, picked: readonly Ad[]): Promise<void> {
    const ids = [...picked.map(({ id }) => id), ...beginning.awaited.value.ids]
    return keptInput.leaveToCreate(route, ids.slice(0, MAX_TASK_ITEMS - 1))
  }

  content.isComing.value = true
  async function load(): Promise<void> {
    // Without the stores only a name is missing.
    void context.loadStores(false, { silent: true })
    const placed = await display.loadDevice()
    if (!placed) return
    await beginning.open(placed)
    content.isComing.value = false
  }

  /** From the settings on, with all the works that the merchant came with or with those that they chose instead. */
  async function goOn(): Promise<void> {
    if (await beginning.retry()) await (state.isNew.value ? publication.preview() : insertion.check())
  }

  const earlier = submission.once.open.value

  /** An earlier submission is settled, and the merchant begins with the settings. What was refused can be put right. */
  function startOver(why: string): void {
    publication.startOver(why)
    const flow = why && earlier && content.isEmpty() && keptInput.flowOf(earlier)
    if (flow && device.value) void beginning.open(device.value, flow)
    else void target.tasks.load()
  }

  return {
    deviceId,
    display,
    content,
    problem,
    exit,
    target,
    beginning,
    submission,
    publication,
    insertion,
    state,
    discard: keptInput.discard,
    load,
    leaveToCreate,
    goOn,
    startOver,
  }
}

export type NewTask = ReturnType<typeof useNewTask>
