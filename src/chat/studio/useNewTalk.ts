import { ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { contextQueryWithStore } from '@/core/navigation/contextQuery'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { newRequestId } from '@/core/requestId'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'

/** Puts the talk away, among the merchant's ads, and begins another one. */
export function useNewTalk({ work, leaving }: Creator) {
  const { t } = useI18n()
  const writeQuery = usePageQuery()
  const isSwitching = ref(false)
  /** Why this talk could not be put away. */
  const problem = ref('')

  async function begin(): Promise<void> {
    if (isSwitching.value || work.isBusy.value) return
    isSwitching.value = true
    problem.value = ''
    if (await leaving.stash()) {
      const { storeId } = work.draft.value
      await writeQuery((query) => ({ ...contextQueryWithStore(query, storeId), draft: newRequestId() }))
    } else {
      problem.value = work.problem.value || t('creatorSession.saveFailed')
      work.problem.value = ''
    }
    isSwitching.value = false
  }
  return { isSwitching, problem, begin }
}
