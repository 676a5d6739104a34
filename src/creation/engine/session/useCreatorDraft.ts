import { watch } from 'vue'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useCreatorState } from './useCreatorState'
import { useEditing } from './useEditing'
import { useFollowing } from './useFollowing'
import { useLeaving } from './useLeaving'
import { draftIdIn, type DraftOnPage } from './useOpenedDraft'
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
  const writeQuery = usePageQuery({ staysInPlace: true })
  const state = useCreatorState(opened, isWorking)
  const { draft, plain, draftId, ad, adId, media, step, isEmpty, problem } = state
  const { isCacheFull, persist, run, standing, markSynced, takeKept } = state
  const { activity, isBusy, isLocked, isDirty, hasUnsaved, lacksAd, accepted, status, isGenerating } = state
  const plan = usePlan(() => draft.value)
  const following = useFollowing(state, opened.generation)
  const saving = useSaving(state, following)
  // A form is sent by a button; a talk has none, and is saved when the merchant goes.
  const leaving = useLeaving(state, saving, opened.draft.method === 'ai')
  const ordering = useOrdering(state, { plan, saving, following, leaving })
  const versions = useVersions(state, leaving, writeQuery)

  watch([draftId, adId], ([id, savedAs], [previousId]) => {
    const names = { draft: id, ...(savedAs > 0 && { adId: String(savedAs) }) }
    void writeQuery((query) => {
      // Where the draft was saved on the way out, the address names the next one by now.
      if (![id, previousId].includes(draftIdIn(query))) return null
      const { adId: _, ...others } = query
      return { ...others, ...names }
    })
  })
  void plan.load()

  return {
    /** The draft with the ad that it is saved as. Pages write into `draft` while nothing is locked. */
    work: {
      draftId,
      draft,
      plain,
      ad,
      adId,
      media,
      step,
      isEmpty,
      problem,
      save: saving.save,
      isCacheFull,
      persist,
      run,
      standing,
      markSynced,
      takeKept,
      activity,
      isBusy,
      isLocked,
      isDirty,
      hasUnsaved,
      lacksAd,
    },
    editing: useEditing(state),
    generation: {
      accepted,
      status,
      isGenerating,
      stage: following.stage,
      failure: following.failure,
      isDeleted: following.isDeleted,
      ...ordering,
    },
    plan,
    versions,
    leaving,
  }
}

export type Creator = ReturnType<typeof useCreatorDraft>
