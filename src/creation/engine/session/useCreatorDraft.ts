import { watch } from 'vue'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useCreatorState } from './useCreatorState'
import { useEditing } from './useEditing'
import { useFollowing } from './useFollowing'
import { useLeaving } from './useLeaving'
import type { DraftOnPage } from './useOpenedDraft'
import { useOrdering } from './useOrdering'
import { usePlan } from './usePlan'
import { useSaving } from './useSaving'
import { useVersions } from './useVersions'

interface CreatorOptions {
  /** The page itself does something that must come to its end first, such as an upload of its own. */
  isWorking?: () => boolean
}

/**
 * Works on an opened draft: keeps it over a reload, saves it as an ad, has that generated and follows it. Nothing that was
 * typed is lost and nothing is paid twice, whatever becomes of an answer and whoever else works on the same ad.
 */
export function useCreatorDraft(opened: DraftOnPage, { isWorking = () => false }: CreatorOptions = {}) {
  const writeQuery = usePageQuery()
  const work = useCreatorState(opened, isWorking)
  const plan = usePlan(() => work.draft.value)
  const following = useFollowing(work, opened.generation)
  const saving = useSaving(work, following, opened.mayArrive)
  // A form is sent by a button; a talk has none, and is saved when the merchant goes.
  const leaving = useLeaving(work, saving, opened.draft.method === 'ai')
  const ordering = useOrdering(work, { plan, saving, following })
  const versions = useVersions(work, leaving, writeQuery)
  const editing = useEditing(work)

  watch([work.draftId, work.adId], ([draft, adId]) => {
    void writeQuery(({ adId: _, ...query }) => ({ ...query, draft, ...(adId > 0 && { adId: String(adId) }) }))
  })
  void plan.load()

  return {
    work,
    editing,
    save: saving.save,
    generation: { ...ordering, failure: following.failure },
    plan,
    versions,
    leaving,
  }
}

export type Creator = ReturnType<typeof useCreatorDraft>
