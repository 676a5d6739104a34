import { computed, ref, shallowRef, watch } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { useUserStore } from '@/core/stores/user'
import {
  clearCharacterJob,
  readCharacterJob,
  sameCharacterJob,
  type CharacterJob,
} from '@/generation/characterJob'
import { finishCharacterJob } from '@/generation/finishCharacterJob'
import { isActive } from '@/generation/genTask'
import { useGenTasksStore } from '@/generation/genTasks'
import { draftOf, emptyDraft, hasContent, type CharacterDraft } from './characterDraft'
import { useCharacterOrders } from './useCharacterOrders'

export type MakingState = 'running' | 'saving' | 'failed' | 'saveFailed' | 'checkFailed'

/** Shows the character that is being made in place of the draft, and gives the draft back afterwards. */
export function useMaking(draft: CharacterDraft, onSaved: (id: number) => void) {
  const userId = useUserStore().userInfo?.id
  const orders = useCharacterOrders()
  const tasks = useGenTasksStore()
  const job = shallowRef<CharacterJob | null>(null)
  const state = ref<MakingState>('running')
  /** What is being made while the merchant writes something else. */
  const otherJob = shallowRef<CharacterJob | null>(null)

  /** It stays on the screen until the next page has come. */
  let isSaved = false

  const task = computed(() => tasks.getTask(job.value?.taskId))
  const isDone = () => task.value?.status === 'done'

  async function check(isCurrent: () => boolean): Promise<void> {
    const shown = job.value
    if (!shown || isSaved || state.value === 'failed') return
    const isShown = () => isCurrent() && job.value === shown
    state.value = isDone() ? 'saving' : 'running'
    try {
      const outcome = await finishCharacterJob(userId, shown.taskId)
      if (!isShown()) return
      if (outcome.status === 'saved') {
        isSaved = true
        // The merchant sees it now, and needs no notice.
        tasks.dismiss(shown.taskId)
        onSaved(outcome.id)
      } else if (outcome.status === 'none') job.value = null
      else state.value = outcome.status
    } catch {
      if (isShown()) state.value = isDone() ? 'saveFailed' : 'checkFailed'
    }
  }
  const isOpen = () =>
    job.value !== null && !isSaved && (state.value === 'running' || state.value === 'saving')
  const refresh = pollWhileSeen(check, 4000, isOpen)
  watch(
    () => task.value !== undefined && !isActive(task.value),
    (isOver) => isOver && void refresh(),
  )

  function show(found: CharacterJob): void {
    if (sameCharacterJob(found, draft)) Object.assign(draft, emptyDraft())
    const { taskId, adId, name: adName, startedAt } = found
    // The app has been closed since, and must save the character again wherever the merchant goes.
    if (!tasks.getTask(taskId)) tasks.track({ taskId, adId, adName, kind: 'character', startedAt })
    otherJob.value = null
    job.value = found
    state.value = 'running'
    void refresh()
  }

  /** False when it has ended, or another one has taken its place. */
  function showOther(): boolean {
    const stored = readCharacterJob(userId)
    const isStill = stored !== null && stored.taskId === otherJob.value?.taskId
    otherJob.value = null
    if (isStill) show(stored)
    return isStill
  }

  /** A character that is being made goes on, unless it has failed. */
  function backToDraft(): void {
    const shown = job.value
    if (!shown) return
    if (!hasContent(draft)) Object.assign(draft, draftOf(shown))
    if (state.value === 'failed') {
      clearCharacterJob(userId, shown.taskId)
      tasks.dismiss(shown.taskId)
    }
    job.value = null
    draft.step = 2
  }

  const stored = readCharacterJob(userId)
  if (stored) show(stored)
  watch(
    () => orders.job,
    (found) => {
      if (!found || found.taskId === job.value?.taskId) return
      if (hasContent(draft) && !sameCharacterJob(found, draft)) otherJob.value = found
      else show(found)
    },
  )

  return {
    job,
    state,
    otherJob,
    /** The merchant has written something else, which waits. */
    hasOtherDraft: computed(() => job.value !== null && hasContent(draft)),
    refresh: () => refresh(),
    showOther,
    backToDraft,
  }
}
