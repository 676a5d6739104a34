import { nextTick, ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute, useRouter, type LocationQueryRaw } from 'vue-router'
import { creationRoute } from '@/ads/detail/adWays'
import { path } from '@/core/http/path'
import { contextQuery, contextQueryWithStore } from '@/core/navigation/contextQuery'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { newRequestId } from '@/core/requestId'
import { useUserStore } from '@/core/stores/user'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { queryOfConversation } from '../conversation/localCopies'
import type { CreatorRecord } from '../history/records'

/** Puts the talk away, and turns to a new one or to an earlier one. */
export function useOtherTalks({ work, leaving }: Creator) {
  const { t } = useI18n()
  const route = useRoute()
  const router = useRouter()
  const writeQuery = usePageQuery()
  const userId = useUserStore().userInfo?.id
  const isHistoryOpen = ref(false)
  const isSwitching = ref(false)
  /** Why this talk could not be put away. */
  const problem = ref('')

  async function turnTo(go: () => Promise<unknown>): Promise<void> {
    if (isSwitching.value || work.isBusy.value) return
    isSwitching.value = true
    problem.value = ''
    if (await leaving.stash()) {
      // A page with an open sheet would close that instead of going.
      isHistoryOpen.value = false
      await nextTick()
      await go()
    } else {
      problem.value = work.problem.value || t('creatorSession.saveFailed')
      work.problem.value = ''
    }
    isSwitching.value = false
  }

  const show = (talk: LocationQueryRaw) =>
    writeQuery((query) => ({ ...contextQueryWithStore(query, work.draft.value.storeId), ...talk }))

  function begin(): Promise<void> {
    return turnTo(() => show({ draft: newRequestId() }))
  }

  function open({ conversationId, ad }: CreatorRecord): Promise<void> {
    return turnTo(async () => {
      if (!ad) return show(await queryOfConversation(userId, conversationId))
      const creation = creationRoute(ad)
      if (creation?.path === route.path) return show(creation.query)
      const { path: page, query } = creation ?? { path: path`/ad/${ad.id}`, query: {} }
      return router.replace({ path: page, query: { ...contextQuery(route.query), ...query } })
    })
  }

  function openHistory(): void {
    problem.value = ''
    isHistoryOpen.value = true
  }

  return { isHistoryOpen, isSwitching, problem, begin, open, openHistory }
}
