import { onScopeDispose, ref, watch } from 'vue'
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
  const { draftId, media, hasUnsaved, lacksAd, problem, activity, order, isBusy, isGenerating, isHere } =
    state
  const router = useRouter()
  const mustLeave = useMustLeave()
  const isAsked = ref(false)
  let answer: ((goes: boolean) => void) | null = null
  let stashing: Promise<boolean> | null = null
  let isPassing = false
  let keep = () => Promise.resolve<unknown>(undefined)
  const isSaved = () => !hasUnsaved.value && !lacksAd.value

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

  async function saveTalk(): Promise<boolean> {
    await keep()
    if (isSaved() || !isHere()) return true
    if (navigator.onLine) await save({ isQuiet: true })
    else problem.value = t('creatorSession.offline')
    return !hasUnsaved.value
  }

  /** Saves what is unsaved, before the merchant turns to something else. False with a problem when that fails. */
  async function stash(): Promise<boolean> {
    if (!stashing && isBusy.value) {
      problem.value = t('creatorSession.busy')
      return false
    }
    if (isSaved()) return true
    // A second way out waits for the same save.
    stashing ??= saveTalk().finally(() => (stashing = null))
    return stashing
  }

  async function mayLeave(): Promise<boolean> {
    if (isPassing) return true
    // The answer to an order can take minutes. It is followed from anywhere, and found again here.
    if (activity.value === 'starting' && order.value?.open.value) return true
    if (!stashing && isBusy.value) {
      showToast(t('creatorSession.busy'))
      return false
    }
    if (isSaved() || (savesByItself && (await stash()))) return true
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
    /** For a page that keeps the draft in a way of its own: then an ad is made of it on the way out only where one is missing. */
    keepBy(act: typeof keep, isMissing: () => boolean): void {
      keep = act
      watch(isMissing, (is) => void (lacksAd.value = is), { immediate: true, flush: 'sync' })
    },
    stash,
    async save(): Promise<void> {
      if (isBusy.value || !isAsked.value) return
      if (savesByItself) await saveTalk()
      else await save({ isQuiet: true })
      if (hasUnsaved.value) return
      // The ad is generated or finished elsewhere: a form then shows that instead of going.
      settle(savesByItself || !(isGenerating.value || media.value.length > 0))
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
