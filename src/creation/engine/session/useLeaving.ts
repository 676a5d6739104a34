import { onScopeDispose, ref } from 'vue'
import { showToast } from 'vant'
import { onBeforeRouteUpdate, useRouter, type RouteLocationRaw } from 'vue-router'
import { t } from '@/core/messages/catalog'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'
import { provideSheetNavigation, useMustLeave } from '@/ui/sheets/sheetNavigation'
import type { CreatorState } from './useCreatorState'
import { draftIdIn } from './useOpenedDraft'
import type { Saving } from './useSaving'

/**
 * Every way out of a draft. A form asks what to do with unsaved changes; a talk is saved by itself, and only asks when that
 * fails. The way out waits for the answer, and then goes on by itself.
 */
export function useLeaving(state: CreatorState, { save }: Saving, savesByItself: boolean) {
  const { draftId, hasUnsaved, problem, isBusy } = state
  const router = useRouter()
  const mustLeave = useMustLeave()
  const isAsked = ref(false)
  let answer: ((goes: boolean) => void) | null = null
  let keeping: Promise<boolean> | null = null
  let isPassing = false

  function settle(goes: boolean): void {
    answer?.(goes)
    answer = null
    isAsked.value = false
  }
  onScopeDispose(() => settle(false))

  function ask(): Promise<boolean> {
    settle(false)
    isAsked.value = true
    return new Promise((resolve) => (answer = resolve))
  }

  /** False while something unsaved would be lost. */
  async function keep(): Promise<boolean> {
    if (savesByItself && !navigator.onLine) {
      problem.value = t('creatorSession.offline')
      return false
    }
    await save({ isQuiet: true })
    return !hasUnsaved.value
  }

  async function mayLeave(): Promise<boolean> {
    if (isPassing) return true
    // A second way out waits for the same save.
    if (!keeping && isBusy.value) {
      showToast(t('creatorSession.busy'))
      return false
    }
    if (!hasUnsaved.value) return true
    if (savesByItself) {
      keeping ??= keep().finally(() => (keeping = null))
      if (await keeping) return true
    }
    return ask()
  }

  provideSheetNavigation(mayLeave)
  // The same page may come to show another draft.
  onBeforeRouteUpdate((to, from) => {
    const named = draftIdIn(to.query)
    return mustLeave(to) || named === draftId.value || named === draftIdIn(from.query) || mayLeave()
  })
  askBeforeUnload(() => isBusy.value || hasUnsaved.value)

  /** Goes where nothing needs to be asked. */
  async function pass<T>(go: () => Promise<T>): Promise<T> {
    isPassing = true
    try {
      return await go()
    } finally {
      isPassing = false
    }
  }

  return {
    isAsked,
    pass,
    async save(): Promise<void> {
      if (isBusy.value || !isAsked.value) return
      const isKept = await keep()
      // The ad is generated or finished elsewhere: a form then shows that instead of going.
      if (isKept) settle(savesByItself || !(state.isGenerating.value || state.media.value.length > 0))
    },
    discard(): void {
      if (isBusy.value || !isAsked.value) return
      state.discard()
      settle(true)
    },
    stay(): void {
      if (!isBusy.value) settle(false)
    },
    /** Opens another page and keeps the draft as it is for the way back. True when the merchant has gone there. */
    async visit(to: RouteLocationRaw): Promise<boolean> {
      if (isBusy.value) return false
      state.persist()
      return pass(async () => !(await router.push(to)))
    },
  }
}

export type Leaving = ReturnType<typeof useLeaving>
