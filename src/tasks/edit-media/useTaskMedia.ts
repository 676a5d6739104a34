import { computed, nextTick, ref, shallowRef } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { useUserStore } from '@/core/stores/user'
import type { GalleryState } from '@/creation/gallery/galleryState'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import { usePreviewNotes } from '../display/usePreviewNotes'
import { useTaskForm } from '../form/useTaskForm'
import { trackChangeEvent } from '../impact/trackChangeEvent'
import { useInsertion } from '../insert/useInsertion'
import { useExit } from '../submission/useExit'
import { useImpact } from '../submission/useImpact'
import { useProblem } from '../submission/useProblem'
import { useSubmission } from '../submission/useSubmission'
import { attemptRecord } from './attempt'
import { useMediaTask } from './useMediaTask'

/** One work on its way into a task that a display has, or in the place of what plays there. */
export function useTaskMedia() {
  const { t } = useI18n()
  const { params } = useRoute()
  const deviceId = Number(params.id)
  const scheduleId = Number(params.scheduleId)

  /** One at most. */
  const works = shallowRef<Ad[]>([])
  const form = useTaskForm(works, '')
  const gallery = ref<GalleryState>({ tab: 'works', q: '', cat: 'all', wq: '', wf: 'all' })
  const isPicking = ref(false)
  const galleryProblem = ref('')
  /** The merchant made the work for this task, and must know that it is safe whatever becomes of the task. */
  const isResultSaved = ref(false)

  const problem = useProblem()
  const target = useMediaTask({ deviceId, scheduleId, problem, takeResult })
  const { device, isChanged, isLoading } = target
  const exit = useExit()
  const impact = useImpact()
  const record = attemptRecord(useUserStore().userInfo?.id, { deviceId, scheduleId })
  const submission = useSubmission(deviceId, record, impact, exit)
  const { isUnsettled, isSubmitting } = submission
  const { copyNote, about } = usePreviewNotes(device, works)
  const insertion = useInsertion({
    ...{ display: () => device.value, form, works: () => works.value },
    ...{ about, target, problem, impact, submission },
  })
  const isBusy = computed(() => insertion.isChecking.value || isSubmitting.value)
  const wrong = computed(() => (works.value.length ? form.problem(false) : null))
  const isReady = computed(
    () =>
      works.value.length > 0 && !wrong.value && !isChanged.value && !isLoading.value && !isUnsettled.value,
  )
  const isWorkWaiting = computed(
    () => isResultSaved.value && Boolean(problem.text.value || impact.refusal.value || isUnsettled.value),
  )

  function take(chosen: Ad[]): void {
    works.value = chosen
    form.ensureDefaults()
  }

  function takeResult(work: Ad): void {
    take([work])
    isResultSaved.value = true
  }

  async function focus(selector: string): Promise<void> {
    await nextTick()
    document.querySelector<HTMLElement>(selector)?.focus()
  }

  function openPicker(): void {
    galleryProblem.value = ''
    isPicking.value = true
  }

  function pick(picked: Ad[]): void {
    take(picked)
    target.isResultAwaited.value = false
    if (!isChanged.value) problem.clear()
    void focus('#nt-media input')
  }

  function removeWork(): void {
    works.value = []
    isResultSaved.value = false
    void focus('#nt-choose')
  }

  async function leaveToCreate(route: RouteLocationRaw): Promise<void> {
    try {
      await target.leaveToCreate(route)
    } catch {
      galleryProblem.value = t('creator.readFailed')
    }
  }

  /** The very same request again. */
  async function resend(): Promise<void> {
    const change = submission.attempt.value
    if (!change || isBusy.value) return
    problem.clear()
    const refusal = await submission.send(change)
    if (refusal === 'unknown') {
      const { requestId: operationId } = change.body
      trackChangeEvent('change_submit_unknown', { operationId, kind: change.kind })
      await submission.leadTo(taskChangeRoute(deviceId, operationId, true))
    } else if (refusal) {
      insertion.explain(refusal)
    }
  }

  /** Begins with the task as it stands now. */
  async function reload(): Promise<void> {
    if (isUnsettled.value && !(await hasCheckedTasks())) return
    if (!(await target.load(true))) return
    submission.settle()
    impact.isShown.value = false
    works.value = []
    isResultSaved.value = false
  }

  const hasCheckedTasks = () =>
    useConfirmSheet({
      title: t('creator.checkTasks'),
      message: t('creator.retryChecked'),
      confirmText: t('creator.checkTasks'),
    })

  return {
    deviceId,
    target,
    works,
    form,
    wrong,
    gallery,
    isPicking,
    galleryProblem,
    problem,
    exit,
    impact,
    submission,
    insertion,
    copyNote,
    isBusy,
    isReady,
    isWorkWaiting,
    openPicker,
    pick,
    removeWork,
    leaveToCreate,
    resend,
    reload,
  }
}

export type TaskMedia = ReturnType<typeof useTaskMedia>
