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
  /** Tells so whoever wants to. */
  tellBusy?: () => void
  hasChanges: () => boolean
  /** The changes wait here for whoever goes there and comes back. */
  isKeptFor?: (to: RouteLocationNormalized) => boolean
  /** The merchant leaves, and what is not saved may be lost. */
  release?: () => void
}

/** Holds every way out of a page with unsaved input, until the merchant has chosen in its `UiLeaveMenu`. */
export function useLeaveMenu(page: Leaving) {
  const { source, isBusy, tellBusy, hasChanges, isKeptFor, release } = page
  const router = useRouter()
  const mustLeave = useMustLeave()
  const isAsking = ref(false)
  /** Where the merchant wanted to go, until they have chosen. */
  let target: RouteLocationNormalized | 'back' | null = null

  function mayGo(to: RouteLocationNormalized | 'back'): boolean {
    if (isBusy()) {
      tellBusy?.()
      return false
    }
    if (!hasChanges() || (to !== 'back' && isKeptFor?.(to))) return true
    target = to
    isAsking.value = true
    return false
  }

  function back(): void {
    if (mayGo('back')) source.back()
  }

  function stay(): void {
    target = null
    isAsking.value = false
  }

  function leave(): void {
    const to = target
    stay()
    if (!to) return
    release?.()
    if (to === 'back') source.back()
    else if (previousEntry() === to.fullPath) router.back()
    else void router.push(to.fullPath)
  }

  // Its own guard comes first, and closes the sheets.
  provideSheetNavigation()
  const mayLeaveFor = (to: RouteLocationNormalized) => mustLeave(to) || mayGo(to)
  onBeforeRouteLeave(mayLeaveFor)
  // Another record's page of the same kind.
  onBeforeRouteUpdate((to, from) => to.path === from.path || mayLeaveFor(to))

  return { isAsking, destination: () => (target === 'back' ? null : target), back, leave, stay }
}
