import { computed, ref, watch } from 'vue'
import { listGeneratedMedia } from '@/ads/adContent'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { isRecordMissing } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useGenTasksStore } from '@/generation/genTasks'
import { savedDraft } from './adCreation'
import type { FoundTask } from './generationOrder'
import type { CreatorState } from './useCreatorState'

/** Follows what is being made of the ad, whoever ordered it, and shows what comes of it. */
export function useFollowing(state: CreatorState, latest: FoundTask | null) {
  const { adId, ad, draft, saved, taskId, step, problem, isEmpty, accepted, isHere } = state
  const tasks = useGenTasksStore()
  const task = computed(() => tasks.getTask(taskId.value))
  const stage = computed(() => task.value?.stage ?? '')
  /** It came to its end, and somebody had moved the ad to the recycle bin. */
  const isDeleted = ref(false)
  /** In the service's own words, or `ORDER_LOST`; `generationErrorKey` has those for the merchant. */
  const failure = ref('')

  /** It came to its end. The merchant sees that here, and needs no notice of it. */
  function endTask(): void {
    if (taskId.value) tasks.dismiss(taskId.value)
    taskId.value = 0
  }

  /** What the finished ad was made of; changes that nobody has saved stay on top, for its next version. */
  function show(found: Ad): void {
    const made = savedDraft(found)
    if (made) state.takeSaved(made, saved.value ?? made)
    ad.value = found
    isEmpty.value = listGeneratedMedia(found).length === 0
    isDeleted.value = false
    endTask()
  }

  /** There is nothing to show: only an answer that the ad is missing means that somebody has deleted it. */
  function miss(error: unknown): void {
    isDeleted.value = isRecordMissing(error)
    isEmpty.value = true
    endTask()
    if (!isDeleted.value) problem.value = t('aic.resultMissing')
  }

  async function finish(task: number): Promise<void> {
    const id = adId.value
    let reason: unknown
    const found = await getAd(id, { silent: true }).catch((error) => void (reason = error))
    if (!isHere() || adId.value !== id) return
    // Whoever sees the result here needs no notice that leads to it.
    tasks.dismiss(task)
    if (found) show(found.data)
    else miss(reason)
  }

  function fail(reason: string): void {
    failure.value = reason || t('misc.unknownError')
    endTask()
    step.value = 'review'
    accepted.value = false
  }

  /** `flow` names the display's task that it was ordered for, where the order is known. */
  async function follow(found: FoundTask, flow?: string): Promise<void> {
    const { id, status, stage, errorMsg, createdAt } = found
    isEmpty.value = false
    state.hasGoneBack.value = false
    if (status === 'done' || status === 'failed') {
      tasks.settle(id, status, errorMsg)
      return status === 'done' ? finish(id) : fail(errorMsg ?? '')
    }
    const { name: adName, template } = draft.value
    const entry = { taskId: id, adId: adId.value, adName, templateKey: template?.key, flow, status, stage }
    tasks.track({ ...entry, startedAt: createdAt })
    taskId.value = id
  }

  watch(task, (known) => {
    if (known?.status === 'done') void finish(known.taskId)
    if (known?.status === 'failed') fail(known.errorMsg ?? '')
  })
  // Whoever has changed the brief has read it.
  watch(state.input, () => (failure.value = ''))

  if (latest && latest.status !== 'done' && !state.media.value.length) void follow(latest)

  return { stage, failure, isDeleted, follow, fail, show, miss }
}

export type Following = ReturnType<typeof useFollowing>
