import { ref } from 'vue'
import { showToast } from 'vant'
import { onBeforeRouteLeave, onBeforeRouteUpdate, useRouter, type RouteLocationNormalized } from 'vue-router'
import { t } from '@/core/messages/catalog'
import { previousEntry } from '@/core/navigation/previousEntry'
import { provideSheetNavigation, useMustLeave } from '@/ui/sheets/sheetNavigation'

interface Editor {
  /** Something runs that must come to its end first. */
  isWorking: () => boolean
  hasUnsaved: () => boolean
  /** What is unsaved may be lost. */
  release: () => void
  /** An address at which the same product stands. */
  staysAt: (to: RouteLocationNormalized) => boolean
}

/** Unsaved input holds a way out back until the merchant has decided about it. */
export function useLeaving({ isWorking, hasUnsaved, release, staysAt }: Editor) {
  const router = useRouter()
  const mustLeave = useMustLeave()
  const showLeave = ref(false)
  /** The way out that waits for the decision. */
  let way: (() => void) | null = null

  /** True when the way is free; else the merchant is told why not, or asked. */
  function mayLeave(go: () => void): boolean {
    if (isWorking()) {
      showToast(t('prod.busyHint'))
      return false
    }
    if (!hasUnsaved()) return true
    way = go
    showLeave.value = true
    return false
  }

  function leaveBy(go: () => void): void {
    if (mayLeave(go)) go()
  }

  function finishLeave(goes: boolean): void {
    const go = way
    way = null
    showLeave.value = false
    if (!goes || !go) return
    release()
    go()
  }

  // Its own guard comes first, and closes the sheets.
  provideSheetNavigation()
  const guard = (to: RouteLocationNormalized) =>
    mustLeave(to) ||
    staysAt(to) ||
    mayLeave(() => {
      if (previousEntry() === to.fullPath) router.back()
      else void router.push(to.fullPath)
    })
  onBeforeRouteLeave(guard)
  onBeforeRouteUpdate(guard)

  return { showLeave, leaveBy, finishLeave }
}
