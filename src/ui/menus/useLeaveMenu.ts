import { ref } from 'vue'
import { onBeforeRouteLeave, onBeforeRouteUpdate, useRouter, type RouteLocationNormalized } from 'vue-router'
import { previousEntry } from '@/core/navigation/previousEntry'
import type { SourceBack } from '@/core/navigation/sourceBack'
import { provideSheetNavigation, useMustLeave } from '@/ui/sheets/sheetNavigation'

interface Leaving {
  /** The page's own way back. */
  source: SourceBack
  /** Something is being saved: nobody leaves. */
  isBusy: () => boolean
  hasChanges: () => boolean
  /** The changes wait here for whoever goes there and comes back. */
  isKeptFor?: (to: RouteLocationNormalized) => boolean
}

/** Holds every way out of a page with unsaved input, until the merchant has chosen in its `UiLeaveMenu`. */
export function useLeaveMenu({ source, isBusy, hasChanges, isKeptFor = () => false }: Leaving) {
  const router = useRouter()
  const mustLeave = useMustLeave()
  const isAsking = ref(false)
  /** Where the merchant wanted to go; null for the page's own way back. */
  let target: RouteLocationNormalized | null = null

  function ask(to: RouteLocationNormalized | null): void {
    target = to
    isAsking.value = true
  }

  function back(): void {
    if (isBusy()) return
    if (hasChanges()) ask(null)
    else source.back()
  }

  function leave(): void {
    const to = target
    target = null
    if (!to) source.back()
    else if (previousEntry() === to.fullPath) router.back()
    else void router.push(to.fullPath)
  }

  // Its own guard comes first, and closes the sheets.
  provideSheetNavigation()
  function mayLeaveFor(to: RouteLocationNormalized): boolean {
    if (mustLeave(to)) return true
    if (isBusy()) return false
    if (!hasChanges() || isKeptFor(to)) return true
    ask(to)
    return false
  }
  onBeforeRouteLeave(mayLeaveFor)
  // Another record's page of the same kind.
  onBeforeRouteUpdate((to, from) => to.path === from.path || mayLeaveFor(to))

  return { isAsking, destination: () => target, back, leave }
}
