import { computed, ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { assetPlace } from '@/playback/works/positions'
import { useSeenTask } from '../insert/useSeenTask'
import { getInsertPlan } from '../publishing'
import type { Problem } from '../submission/useProblem'
import type { Intent } from './entry'
import { useJoinableTasks } from './useJoinableTasks'

/** The task to begin with, and how it stood when the merchant chose it. */
export interface WantedTask {
  scheduleId: number
  position?: number
  planToken?: string
}

/** Whether the works become a task of their own or join one of the display's, and in which gap. */
export function useTargetTask(deviceId: number, problem: Problem) {
  const intent = ref<Intent>('new')
  const tasks = useJoinableTasks(deviceId)
  const targetId = ref(0)
  const seen = useSeenTask(problem)
  const hasPlanFailed = ref(false)

  /** Until it stands there as it was chosen, or the merchant chooses another. */
  const wanted = shallowRef<WantedTask | 'first' | null>(null)
  /** What finds the chosen gap again later. */
  const kept = computed((): Partial<WantedTask> => {
    if (wanted.value && wanted.value !== 'first') return wanted.value
    if (!targetId.value) return {}
    return { scheduleId: targetId.value, position: seen.position.value, planToken: seen.plan.value?.token }
  })
  const beginPlan = latestWins()

  function begin(first: Intent, task: WantedTask | 'first' | null): void {
    intent.value = first
    wanted.value = task
    void loadTasks()
  }

  async function loadTasks(): Promise<void> {
    const list = await tasks.load()
    const task = wanted.value
    if (!list || !task) return
    const [first] = list
    if (task === 'first') {
      if (first) await select(first.id)
      else chooseNew()
    } else if (list.some(({ id }) => id === task.scheduleId)) {
      await select(task.scheduleId, task)
    } else if (intent.value === 'existing') {
      void problem.show(t('nt.targetGone'), 'target')
    }
  }

  async function select(id: number, earlier: WantedTask | null = null): Promise<void> {
    intent.value = 'existing'
    if (id === targetId.value && seen.plan.value) return
    problem.clear('target', 'position', 'mode')
    forget()
    wanted.value = earlier
    targetId.value = id
    const isCurrent = beginPlan()
    try {
      const { data } = await getInsertPlan(id)
      if (!isCurrent()) return
      seen.show(data)
      const last = data.assets.length
      const { position: place = last, planToken = data.token } = earlier ?? {}
      seen.position.value = assetPlace(place >= 0 && place <= last ? place : last)
      if (planToken === data.token) wanted.value = null
      else seen.markChanged()
    } catch (error) {
      if (!isCurrent()) return
      if (errorCode(error) === 404) markGone()
      else hasPlanFailed.value = true
    }
  }

  function forget(): void {
    beginPlan()
    wanted.value = null
    targetId.value = 0
    seen.show(null)
    hasPlanFailed.value = false
  }

  /** It has ended meanwhile. The merchant chooses among those that are left. */
  function markGone(): void {
    forget()
    void tasks.load()
    void problem.show(t('nt.targetGone'), 'target')
  }

  const markMoved = () => void problem.show(t('nt.storeChanged'), 'store')

  /** As it stands now; the works then come last. */
  async function reload(): Promise<void> {
    const id = targetId.value
    problem.clear()
    forget()
    await select(id)
  }

  async function retry(): Promise<void> {
    const { scheduleId, ...earlier } = kept.value
    if (scheduleId) await select(scheduleId, { scheduleId, ...earlier })
  }

  function chooseNew(): void {
    intent.value = 'new'
    forget()
    problem.clear('target', 'position')
  }

  return {
    intent,
    tasks,
    targetId,
    seen,
    hasPlanFailed,
    kept,
    begin,
    loadTasks,
    select,
    reload,
    retry,
    chooseNew,
    markGone,
    markMoved,
  }
}

export type TargetTask = ReturnType<typeof useTargetTask>
