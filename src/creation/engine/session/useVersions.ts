import { computed } from 'vue'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { plainCopy } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { useGenTasksStore } from '@/generation/genTasks'
import type { CreationDraft } from '../draft/creationDraft'
import { deriveDraft, needsFork, originIdOf, withBriefOf } from '../draft/derivation'
import type { CreationRatio, VideoDuration } from '../draft/draftOptions'
import { carryComposer, draftIdOfAd } from './sessionCopy'
import type { CreatorState } from './useCreatorState'
import type { Leaving } from './useLeaving'

type WriteQuery = ReturnType<typeof usePageQuery>

/** How one ad leads to the next: a newer version, another size, a new beginning, and back. */
export function useVersions(state: CreatorState, { pass }: Leaving, writeQuery: WriteQuery) {
  const { draft, plain, baseline, saved, ad, adId, media, taskId, status, order, isBusy, isLocked } = state
  const userId = useUserStore().userInfo?.id
  const tasks = useGenTasksStore()
  /** The finished ad that this one began with; 0 for none. */
  const parentId = computed(() => (media.value.length > 0 ? 0 : originIdOf(draft.value)))
  /** The next save begins an ad of its own, as a version keeps its shape and medium. */
  const forksOnSave = computed(() => !adId.value && needsFork(draft.value))
  const isResult = () => !isLocked.value && media.value.length > 0

  /**
   * Begins the next version of a result, from an earlier one's brief if there is one. Nothing is saved of it before the
   * merchant changes something.
   */
  function adjust(earlier?: CreationDraft): boolean {
    if (!isResult() || !saved.value) return false
    const { ratio, outputType, revision, ancestors } = saved.value
    const lineage = {
      parentAdId: adId.value,
      revision: revision + 1,
      ancestors: [...ancestors, { id: adId.value, revision, ratio, outputType }],
    }
    const unchanged = plainCopy(baseline.value ?? saved.value)
    state.beginAnew({ ...plainCopy(plain.value), ...lineage }, { ...unchanged, ...lineage })
    if (earlier) draft.value = withBriefOf(draft.value, earlier)
    return true
  }

  /** Begins the same in another size, as an ad of its own. */
  function derive(ratio: CreationRatio, videoDuration?: VideoDuration): boolean {
    if (!isResult() || ratio === draft.value.ratio) return false
    const origin = { id: adId.value, name: ad.value?.name || draft.value.name }
    return restart(deriveDraft(draft.value, origin, ratio, videoDuration))
  }

  /** Gives the draft up for another one. */
  function restart(next: CreationDraft): boolean {
    if (isLocked.value) return false
    state.beginAnew(next, plainCopy(next))
    return true
  }

  /** Goes back to the finished ad, without what was changed since. True when something that was typed went along. */
  async function returnToParent(): Promise<boolean> {
    const id = parentId.value
    if (!id || isLocked.value) return false
    const composer = draft.value.dialogue?.composer.trim() ?? ''
    if (composer) carryComposer(userId, id, composer)
    // What was saved of it is given up, too: whoever comes back finds the finished ad.
    adId.value = 0
    state.discard()
    await pass(() => writeQuery((query) => ({ ...query, adId: String(id), draft: draftIdOfAd(id) })))
    return composer !== ''
  }

  /** Lets a generation go on elsewhere, and keeps its brief for another ad. Null when nothing is being generated. */
  function releaseToChat() {
    if (isBusy.value || !state.isGenerating.value) return null
    const task = tasks.getTask(taskId.value)
    const released = {
      adId: adId.value,
      taskId: taskId.value,
      status: status.value,
      stage: task?.stage ?? '',
      errorMsg: task?.errorMsg ?? '',
      requestId: order.value?.open.value?.body.requestId,
      adName: ad.value?.name || draft.value.name,
    }
    // Whoever takes it over also repeats the order, if need be.
    order.value?.settle()
    const brief = plain.value
    state.beginAnew(plainCopy(brief), brief)
    return released
  }

  return { parentId, forksOnSave, adjust, derive, restart, returnToParent, releaseToChat }
}
