import { computed, ref, shallowRef } from 'vue'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import { listDeviceSchedules } from '@/playback/api'
import type { Schedule } from '@/playback/schedule/schedule'
import { assetPlace } from '@/playback/works/positions'
import type { InsertPlan } from '../impact/plans'
import { useSeenTask } from '../insert/useSeenTask'
import { getInsertPlan } from '../publishing'
import type { Problem } from '../submission/useProblem'
import type { Intent } from './entry'
import { joinableTasks } from './joinableTasks'

/** The task to begin with, and how it stood when the merchant chose it. */
export interface WantedTask {
  scheduleId: number
  position?: number
  planToken?: string
}

/** The display's tasks, the one that takes the works, and the gap in it. */
export function useTargetTask(deviceId: number, problem: Problem) {
  const { t } = useI18n()
  const intent = ref<Intent>('new')
  /** Null while they are not there. */
  const tasks = shallowRef<readonly Schedule[] | null>(null)
  const haveTasksFailed = ref(false)
  const targetId = ref(0)
  const seen = useSeenTask(problem)
  const { plan, position, markChanged } = seen
  const hasPlanFailed = ref(false)
  const isLoadingPlan = computed(() => targetId.value !== 0 && !plan.value && !hasPlanFailed.value)

  /** Until it stands there as it was chosen, or the merchant chooses another. */
  const wanted = shallowRef<WantedTask | 'first' | null>(null)
  /** What finds the chosen gap again later. */
  const kept = computed((): Partial<WantedTask> => {
    if (wanted.value && wanted.value !== 'first') return wanted.value
    if (!targetId.value) return {}
    return { scheduleId: targetId.value, position: position.value, planToken: plan.value?.token }
  })
  const beginTasks = latestWins()
  const beginPlan = latestWins()

  function begin(first: Intent, task: WantedTask | 'first' | null): void {
    intent.value = first
    wanted.value = task
    void loadTasks()
  }

  async function loadTasks(): Promise<void> {
    const isCurrent = beginTasks()
    haveTasksFailed.value = false
    tasks.value = null
    try {
      const { data } = await listDeviceSchedules(deviceId, { silent: true })
      if (!isCurrent()) return
      tasks.value = joinableTasks(data, Date.now())
    } catch {
      if (isCurrent()) haveTasksFailed.value = true
      return
    }
    await takeWanted(tasks.value)
  }

  async function takeWanted([first, ...others]: readonly Schedule[]): Promise<void> {
    const task = wanted.value
    if (task === 'first') {
      if (first) await selectTask(first.id)
      else chooseNewTask()
    } else if (task && [first, ...others].some((one) => one?.id === task.scheduleId)) {
      await selectTask(task.scheduleId, task)
    } else if (task && intent.value === 'existing') {
      void problem.show(t('nt.targetGone'), 'target')
    }
  }

  async function selectTask(id: number, earlier: WantedTask | null = null): Promise<void> {
    intent.value = 'existing'
    if (id === targetId.value && plan.value) return
    wanted.value = earlier
    problem.clear('target', 'position')
    forgetPlan()
    targetId.value = id
    const isCurrent = beginPlan()
    try {
      const { data } = await getInsertPlan<InsertPlan>(id)
      if (!isCurrent()) return
      seen.show(data)
      const last = data.assets.length
      const { position: place = last, planToken = data.token } = earlier ?? {}
      position.value = assetPlace(place >= 0 && place <= last ? place : last)
      if (planToken === data.token) wanted.value = null
      else markChanged()
    } catch {
      if (isCurrent()) hasPlanFailed.value = true
    }
  }

  function forgetPlan(): void {
    beginPlan()
    seen.show(null)
    hasPlanFailed.value = false
  }

  const markMoved = () => void problem.show(t('nt.storeChanged'), 'store')

  /** As it stands now; the works then come last. */
  async function reloadTask(): Promise<void> {
    problem.clear()
    forgetPlan()
    await selectTask(targetId.value)
  }

  async function retryPlan(): Promise<void> {
    const { scheduleId, ...earlier } = kept.value
    if (scheduleId) await selectTask(scheduleId, { scheduleId, ...earlier })
  }

  function chooseNewTask(): void {
    intent.value = 'new'
    wanted.value = null
    targetId.value = 0
    forgetPlan()
    problem.clear('target', 'position')
  }

  return {
    ...seen,
    intent,
    tasks,
    haveTasksFailed,
    targetId,
    hasPlanFailed,
    isLoadingPlan,
    kept,
    begin,
    loadTasks,
    selectTask,
    reloadTask,
    retryPlan,
    chooseNewTask,
    markMoved,
  }
}

export type TargetTask = ReturnType<typeof useTargetTask>
