import { computed, ref, shallowRef } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import type { GalleryState } from '@/creation/gallery/galleryState'
import { MAX_TASK_ITEMS } from '@/playback/works/playlist'
import { useDisplay } from '../display/useDisplay'
import { usePreviewNotes } from '../display/usePreviewNotes'
import { useTaskForm } from '../form/useTaskForm'
import { useInsertion } from '../insert/useInsertion'
import { useExit } from '../submission/useExit'
import { useImpact } from '../submission/useImpact'
import { useProblem } from '../submission/useProblem'
import { useSubmission } from '../submission/useSubmission'
import { attemptRecord } from './attempt'
import { readEntry } from './entry'
import type { TaskDraft } from './taskDraft'
import { useEntry } from './useEntry'
import { useKeptInput } from './useKeptInput'
import { usePublication } from './usePublication'
import { useTargetTask } from './useTargetTask'

/** Works on their way to one display: as a task of their own, or into one that it has. */
export function useNewTask() {
  const { t } = useI18n()
  const { params, query } = useRoute()
  const context = useContextStore()
  // The address changes when everything is there; what it was opened with stays.
  const deviceId = Number(params.id)
  const entry = readEntry(query, t('nt.defaultName'))

  const { device, state: deviceState, loadDevice } = useDisplay(deviceId)
  const display = () => device.value
  const works = shallowRef<Ad[]>([])
  const form = useTaskForm(works, entry.name)
  const gallery = ref<GalleryState>({ tab: 'works', q: '', cat: 'all', wq: '', wf: 'all' })
  const isPicking = ref(false)

  const problem = useProblem()
  const exit = useExit()
  const target = useTargetTask(deviceId, problem)
  const isNew = computed(() => target.intent.value === 'new')
  const keptInput = useKeptInput(readInput, display, exit)
  const beginning = useEntry({ entry, works, form, gallery, target, keptInput, problem })

  const { copyNote, about } = usePreviewNotes(device, works)
  const impact = useImpact()
  const record = attemptRecord(useUserStore().userInfo?.id, deviceId)
  const submission = useSubmission(deviceId, record, impact, exit)
  const steps = { display, form, about, problem, impact, submission }
  const publication = usePublication(steps)
  const insertion = useInsertion({ ...steps, target, works: () => works.value })
  const isPlanning = computed(() => publication.isPlanning.value || insertion.isChecking.value)
  const isBusy = computed(() => isPlanning.value || submission.isSubmitting.value)
  /** The merchant made a work for this task, and must know that it is safe whatever became of the task. */
  const isWorkWaiting = computed(
    () =>
      beginning.isResultSaved.value &&
      Boolean(problem.text.value || impact.refusal.value || submission.isUnsettled.value),
  )

  function readInput(): TaskDraft {
    const { name, startMode, endMode, startAt, endAt } = form
    const { ids, seconds, plays } = beginning.missing.value
    return {
      selectedIds: [...works.value.map(({ id }) => id), ...ids],
      ...{ name, startMode, endMode, startAt, endAt },
      seconds: { ...seconds, ...form.seconds },
      plays: { ...plays, ...form.plays },
      keyword: gallery.value.wq,
      filter: gallery.value.wf,
      intent: target.intent.value,
      ...target.kept.value,
    }
  }

  /** Where a new work is made. The last place stays free for it. */
  function leaveToCreate(route: RouteLocationRaw, picked: readonly Ad[]): Promise<void> {
    const ids = [...picked.map(({ id }) => id), ...beginning.missing.value.ids]
    return keptInput.leaveToCreate(route, ids.slice(0, MAX_TASK_ITEMS - 1))
  }

  async function load(): Promise<void> {
    // Without the stores only a name is missing.
    void context.loadStores(false, { silent: true })
    const placed = await loadDevice()
    if (placed) isPicking.value = await beginning.open(placed)
  }

  return {
    deviceId,
    device,
    deviceState,
    load,
    works,
    form,
    gallery,
    isPicking,
    problem,
    exit,
    target,
    isNew,
    leaveToCreate,
    beginning,
    copyNote,
    impact,
    submission,
    publication,
    insertion,
    isPlanning,
    isBusy,
    isWorkWaiting,
  }
}

export type NewTask = ReturnType<typeof useNewTask>
