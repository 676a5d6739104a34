import { onScopeDispose, ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { path } from '@/core/http/path'
import { contextQuery } from '@/core/navigation/contextQuery'
import { previousEntry } from '@/core/navigation/previousEntry'
import { replaceWithPrevious } from '@/core/navigation/replaceWithPrevious'
import type { SourceBack } from '@/core/navigation/sourceBack'
import { usePushOn } from '@/core/navigation/usePushOn'
import { useLeaveMenu } from '@/ui/menus/useLeaveMenu'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'

interface Editor {
  source: SourceBack
  /** The ad that was opened; 0 for a new work. */
  adId: number
  /** What was saved is a newer version of it. */
  isReplaced: () => boolean
  isSaving: () => boolean
  isUnsaved: () => boolean
  /** What is typed or dragged at this moment counts, too. */
  settle: () => void
  /** The new version's id, or 0. */
  save: () => Promise<number>
  /** Whoever comes back here finds that version. */
  remember: (adId: number) => Promise<unknown>
}

/** Every way out of the canvas. A newer version is shown in place of the ad that was opened. */
export function useEditorLeaving({
  source,
  adId,
  isReplaced,
  isSaving,
  isUnsaved,
  settle,
  save,
  remember,
}: Editor) {
  const route = useRoute()
  const router = useRouter()
  const pushOn = usePushOn()
  const isDiscarded = ref(false)
  /** It is saved and the next page on its way: another tap at "Save" would make another version. */
  const isGoing = ref(false)
  let keptFor = ''
  // Where the next page does not come, the merchant goes on here, and is asked again.
  const stay = () => void (isDiscarded.value = isGoing.value = false)
  const stops = [router.afterEach((_to, _from, failure) => failure && stay()), router.onError(stay)]
  onScopeDispose(() => stops.forEach((stop) => stop()))
  const { isAsking, destination, back, leave } = useLeaveMenu({
    source,
    isBusy: isSaving,
    hasChanges() {
      settle()
      return !isDiscarded.value && isUnsaved()
    },
    isKeptFor: (to) => to.path === keptFor,
  })
  askBeforeUnload(() => isSaving() || isUnsaved())

  const isOpenedAd = (address: string | null) =>
    adId > 0 && address !== null && router.resolve(address).path === path`/ad/${adId}`

  function show(savedId: number): Promise<unknown> {
    const saved = { path: path`/ad/${savedId}`, query: contextQuery(route.query) }
    isGoing.value = true
    return isReplaced() && isOpenedAd(previousEntry())
      ? replaceWithPrevious(router, saved)
      : router.replace(saved)
  }

  return {
    isAsking,
    isDiscarded,
    isGoing,
    back,
    discard(): void {
      isDiscarded.value = true
      leave()
    },
    /** What was drawn waits here, unsaved: the merchant would rather go on with another ad. */
    async visit(page: string): Promise<void> {
      keptFor = page
      isGoing.value = true
      await pushOn(page)
    },
    async saveAndShow(): Promise<void> {
      const savedId = await save()
      if (savedId) await show(savedId)
    },
    async saveAndLeave(): Promise<void> {
      const to = destination()
      const savedId = await save()
      if (!savedId) return
      if (to ? isOpenedAd(to.fullPath) : adId > 0) return void (await show(savedId))
      if (to) await remember(savedId)
      isGoing.value = true
      leave()
    },
  }
}
