import { computed, onScopeDispose, readonly, ref, watch } from 'vue'
import { defineStore } from 'pinia'
import { isNonRetryableError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { flowInAddress } from '@/core/navigation/creationFlow'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import {
  GEN_TASK_POLL_MS,
  getGenerationTask,
  normalizeGenStage,
  type GenerationTask,
  type GenTaskStatus,
} from '@/generation/api'
import { isActive, isOverdue, readDate, readGenTasks, type GenTask } from '@/generation/genTask'
import { outcomes } from './followOutcomes'

export interface GenTaskEntry {
  taskId: number
  adId: number
  adName?: string
  kind?: GenTask['kind']
  templateKey?: string
  /** The display's task that it was ordered for; empty for none. Without it, the page in front says. */
  flow?: string
  status?: GenTaskStatus
  stage?: string
  startedAt?: Date | string | number
}

const recordOf = (userId: number) =>
  storedRecord({ key: userKey('tarvo-gen-tasks', userId), read: readGenTasks, storage: 'session' })

/** Follows every generation that the merchant started, across pages and reloads. */
export const useGenTasksStore = defineStore('genTasks', () => {
  const user = useUserStore()
  /** By task id, which is also their order. */
  const records = ref<Record<number, GenTask>>({})
  const tasks = readonly(records)
  const all = computed<GenTask[]>(() => Object.values(tasks.value))
  const visibleTasks = computed(() =>
    all.value
      .filter(({ status }) => status !== 'timedOut')
      .sort((a, b) => a.startedAt.getTime() - b.startedAt.getTime()),
  )

  let timer: ReturnType<typeof setInterval> | undefined
  /** Tasks that the service is being asked about. */
  const asked = new Set<number>()

  function save(): void {
    const userId = user.userInfo?.id
    if (!userId) return
    const record = recordOf(userId)
    if (all.value.length) record.write(all.value)
    else record.remove()
  }

  function put(task: GenTask): void {
    if (!isActive(task) && task.status !== tasks.value[task.taskId]?.status) outcomes.value++
    records.value[task.taskId] = task
    save()
  }

  /** The clock runs only while there is something to ask about. */
  function followClock(): void {
    if (!all.value.some(isActive)) {
      clearInterval(timer)
      timer = undefined
    } else {
      timer ??= setInterval(poll, GEN_TASK_POLL_MS)
    }
  }

  function poll(): void {
    // An outcome found now would have gone from the screen before anybody looks.
    if (document.visibilityState === 'hidden') return
    for (const { taskId } of all.value.filter(isActive)) void follow(taskId)
  }

  async function follow(taskId: number): Promise<void> {
    if (asked.has(taskId)) return
    asked.add(taskId)
    const answer = await ask(taskId)
    asked.delete(taskId)
    // A page may have learned the outcome or dismissed the task meanwhile, and its merchant may have signed out.
    const task = tasks.value[taskId]
    if (answer && task && isActive(task)) takeOver(task, answer)
    followClock()
  }

  /** Null without an answer; a refusal says that there is nothing to tell. */
  async function ask(taskId: number): Promise<Partial<GenerationTask> | null> {
    try {
      // Silent: a phone without a signal is not told so every two seconds.
      return (await getGenerationTask(taskId, { silent: true })).data
    } catch (error) {
      return isNonRetryableError(error) ? {} : null
    }
  }

  function takeOver(task: GenTask, answer: Partial<GenerationTask>): void {
    const now = Date.now()
    if (answer.status === 'done') {
      put({ ...task, status: 'done', doneAt: new Date(now), updatedAt: now, notifyAt: now })
    } else if (answer.status === 'failed') {
      const errorMsg = answer.errorMsg || t('misc.unknownError')
      put({ ...task, status: 'failed', errorMsg, updatedAt: now, notifyAt: now })
    } else if (isOverdue(task)) {
      put({ ...task, status: 'timedOut', updatedAt: now })
    } else if (answer.status === 'pending' || answer.status === 'processing') {
      const status = answer.status === 'processing' ? answer.status : task.status
      const stage = normalizeGenStage(answer.stage)
      if (status !== task.status || stage !== task.stage) put({ ...task, status, stage, updatedAt: now })
    }
  }

  /**
   * Begins to follow a task, or refreshes what is known of it. An outcome is final here. Of a failure that was over
   * before anybody followed it, the page that found it tells.
   */
  function track(entry: GenTaskEntry): void {
    const known = tasks.value[entry.taskId]
    if (known?.status === 'done' || known?.status === 'failed') return
    const now = Date.now()
    const status = entry.status || (known?.status ?? 'pending')
    const isDone = status === 'done'
    const kind = entry.kind ?? known?.kind ?? 'ad'
    const unnamed =
      kind === 'character' ? t('misc.favoriteCharacter') : t('misc.adNumber', { id: entry.adId })
    put({
      taskId: entry.taskId,
      adId: entry.adId,
      adName: entry.adName?.trim() || unnamed,
      kind,
      templateKey: entry.templateKey ?? known?.templateKey,
      flow: (entry.flow ?? (known ? known.flow : flowInAddress())) || undefined,
      status,
      stage: entry.stage === undefined ? (known?.stage ?? '') : normalizeGenStage(entry.stage),
      errorMsg: known?.errorMsg,
      startedAt: readDate(entry.startedAt) ?? known?.startedAt ?? new Date(now),
      followedSince: known && isActive(known) ? known.followedSince : now,
      doneAt: isDone ? new Date(now) : undefined,
      updatedAt: now,
      notifyAt: isDone ? now : undefined,
    })
    followClock()
  }

  /** Takes over an outcome that a page learned by itself. */
  function settle(taskId: number, status: 'done' | 'failed', errorMsg?: string): void {
    const task = tasks.value[taskId]
    if (!task) return
    const newText = status === 'failed' && errorMsg ? errorMsg : task.errorMsg
    if (task.status !== status || task.errorMsg !== newText) {
      const now = Date.now()
      put({
        ...task,
        status,
        errorMsg: newText,
        doneAt: status === 'done' ? (task.doneAt ?? new Date(now)) : task.doneAt,
        updatedAt: now,
        notifyAt: task.notifyAt ?? now,
      })
    }
    followClock()
  }

  function dismiss(taskId: number): void {
    const { [taskId]: _, ...others } = tasks.value
    records.value = others
    save()
    followClock()
  }

  /** Nobody waits any more for what is being made of a deleted ad, nor looks at what has been. */
  function dismissAd(adId: number): void {
    for (const task of all.value) if (task.adId === adId) dismiss(task.taskId)
  }

  const getTask = (taskId: number | null | undefined): GenTask | undefined => tasks.value[taskId ?? 0]

  function latestForTemplate(templateKey: string): GenTask | undefined {
    const lastActivity = ({ updatedAt = 0, notifyAt = 0, startedAt }: GenTask) =>
      Math.max(updatedAt, notifyAt, startedAt.getTime())
    return visibleTasks.value
      .filter((task) => templateKey && task.templateKey === templateKey)
      .sort((a, b) => lastActivity(b) - lastActivity(a) || b.taskId - a.taskId)[0]
  }

  function reset(): void {
    clearInterval(timer)
    timer = undefined
    records.value = {}
  }

  function load(userId: number): void {
    const stored = recordOf(userId).read() ?? []
    records.value = Object.fromEntries(stored.map((task) => [task.taskId, task]))
    followClock()
  }

  watch(
    [() => user.userInfo?.id, () => user.token !== ''] as const,
    ([userId, hasToken], [previousId]) => {
      reset()
      if (previousId && !userId && !hasToken) recordOf(previousId).remove()
      if (userId) load(userId)
    },
    { immediate: true, flush: 'sync' },
  )

  function onVisible(): void {
    if (document.visibilityState === 'hidden') return
    // Back from another app, the merchant need not wait for the next tick.
    if (timer) poll()
  }
  document.addEventListener('visibilitychange', onVisible)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', onVisible)
    reset()
  })

  return {
    tasks,
    visibleTasks,
    track,
    dismiss,
    dismissAd,
    settle,
    getTask,
    latestForTemplate,
  }
})
