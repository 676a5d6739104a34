import { computed, nextTick, ref } from 'vue'
import { useRoute, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { useContent } from '../form/useContent'
import { useInsertion } from '../insert/useInsertion'
import { useExit } from '../submission/useExit'
import { useProblem } from '../submission/useProblem'
import { useSubmission } from '../submission/useSubmission'
import { useMediaTask } from './useMediaTask'
import { useNewWork } from './useNewWork'

/** One work on its way into a task that a display has, or in the place of what plays there. */
export function useTaskMedia() {
  const { params } = useRoute()
  const deviceId = Number(params.id)
  const scheduleId = Number(params.scheduleId)

  const problem = useProblem()
  const exit = useExit()
  const target = useMediaTask(deviceId, scheduleId, problem)
  const { device, seen } = target
  /** One work at most. */
  const content = useContent(device)
  const newWork = useNewWork(target, content, problem)
  const submission = useSubmission({ deviceId, scheduleId, content, exit, refresh: target.load })
  const insertion = useInsertion({ device, content, target, problem, submission })

  const { works, form, picker } = content
  /** Why the way to a new work did not open. */
  const galleryProblem = ref('')
  const isBusy = computed(() => insertion.isChecking.value || submission.busy.isBusy.value)
  const wrong = computed(() => (works.value.length ? form.problem(false) : null))
  const state = {
    isBusy,
    isLoading: computed(() => target.isLoading.value || newWork.isLoading.value),
    /** What is wrong with the numbers of the work. */
    wrong,
    isReady: computed(
      () =>
        works.value.length > 0 &&
        !wrong.value &&
        !target.isLoading.value &&
        !seen.isChanged.value &&
        !submission.isUnsettled.value,
    ),
    /** The merchant made the work for this task, and must know that it is safe whatever becomes of the task. */
    isWorkWaiting: computed(() => {
      const isStuck = problem.text.value || submission.impact.refusal.value || submission.isUnsettled.value
      return newWork.isSaved.value && Boolean(isStuck)
    }),
  }

  async function focus(selector: string): Promise<void> {
    await nextTick()
    document.querySelector<HTMLElement>(selector)?.focus()
  }

  function openPicker(): void {
    galleryProblem.value = ''
    picker.isShown = true
  }

  function pick(picked: Ad[]): void {
    newWork.drop()
    content.take(picked)
    if (!seen.isChanged.value) problem.clear()
    void focus('#nt-media input')
  }

  function removeWork(): void {
    newWork.drop()
    works.value = []
    void focus('#nt-choose')
  }

  async function leaveToCreate(route: RouteLocationRaw): Promise<void> {
    try {
      await newWork.leaveToCreate(route)
    } catch {
      galleryProblem.value = t('creator.readFailed')
    }
  }

  async function load(): Promise<void> {
    if (await target.load()) await newWork.resume()
  }

  /** Begins with the task as it stands now. */
  async function reload(): Promise<void> {
    if (!(await target.load())) return
    newWork.drop()
    works.value = []
  }

  return {
    ...{ deviceId, problem, exit, target, content, newWork, submission, insertion, state, galleryProblem },
    ...{ openPicker, pick, removeWork, leaveToCreate, load, reload },
  }
}

export type TaskMedia = ReturnType<typeof useTaskMedia>
