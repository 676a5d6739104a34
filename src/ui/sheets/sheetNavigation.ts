import { inject, onActivated, provide, type InjectionKey } from 'vue'
import { useUserStore } from '@/core/stores/user'

export interface SheetNavigationEntry {
  id: PropertyKey
  close: () => void
}

/** A page's open sheets and previews. Going back in the history closes the newest one instead of leaving. */
export interface SheetNavigation {
  open: (entry: SheetNavigationEntry) => void
  remove: (id: PropertyKey) => void
  /** Asks the newest entry to close. False when nothing is open. */
  dismiss: () => boolean
}

export const sheetNavigationKey: InjectionKey<SheetNavigation> = Symbol('sheetNavigation')

/**
 * Called in a page's set-up, for its leave guard:
 * `onBeforeRouteLeave((to) => mustLeave(to) || !sheets.dismiss())`, with `mustLeave` of `useMustLeave`.
 */
export function provideSheetNavigation(): SheetNavigation {
  const entries: SheetNavigationEntry[] = []

  function remove(id: PropertyKey): void {
    const index = entries.findIndex((entry) => entry.id === id)
    if (index >= 0) entries.splice(index, 1)
  }

  const navigation: SheetNavigation = {
    open(entry) {
      remove(entry.id)
      entries.push(entry)
    },
    remove,
    dismiss() {
      const newest = entries.at(-1)
      newest?.close()
      return newest !== undefined
    },
  }
  provide(sheetNavigationKey, navigation)
  return navigation
}

export function injectSheetNavigation(): SheetNavigation | null {
  return inject(sheetNavigationKey, null)
}

/**
 * The first question of every leave guard. True for the way to the sign-in page and after a change of user:
 * neither an open sheet nor unsaved input may hold up a sign-out.
 */
export function useMustLeave(): (to: { path: string }) => boolean {
  const user = useUserStore()
  let owner = user.userInfo?.id
  onActivated(() => {
    owner = user.userInfo?.id
  })
  return (to) => to.path === '/login' || (owner !== undefined && owner !== user.userInfo?.id)
}
