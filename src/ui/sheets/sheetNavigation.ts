import {
  inject,
  nextTick,
  onActivated,
  onBeforeUnmount,
  onDeactivated,
  provide,
  type InjectionKey,
} from 'vue'
import {
  onBeforeRouteLeave,
  onBeforeRouteUpdate,
  useRouter,
  type RouteLocationNormalized,
  type Router,
} from 'vue-router'
import { useUserStore } from '@/core/stores/user'

export interface SheetNavigationEntry {
  id: PropertyKey
  close: () => void | Promise<void>
  /** True while it cannot be closed: it then stays for a step back, and goes with its page. */
  isFixed?: () => boolean
}

/** A page's open sheets and previews. Going back in the history closes the newest one instead of leaving. */
export interface SheetNavigation {
  open: (entry: SheetNavigationEntry) => void
  remove: (id: PropertyKey) => void
  /** Asks the newest entry to close. False when nothing is open. */
  dismiss: () => boolean
}

export const sheetNavigationKey: InjectionKey<SheetNavigation> = Symbol('sheetNavigation')

let seenPage: SheetNavigation | null = null

/** That of the page in front, for what stands above every page: its questions and dialogs come before a step back too. */
export function sheetNavigationOfPage(): SheetNavigation | null {
  return seenPage
}

/**
 * Called in the set-up of a page that hosts sheets. A step back closes the newest sheet and the page stays; a link or a
 * dialog that leads on asks all of them first. `mayLeave` is the page's own question about unsaved input.
 */
export function provideSheetNavigation(
  mayLeave: () => boolean | Promise<boolean> = () => true,
): SheetNavigation {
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
      void newest?.close()
      return newest !== undefined
    },
  }
  provide(sheetNavigationKey, navigation)

  async function closeAll(): Promise<boolean> {
    for (const entry of [...entries].reverse()) {
      if (entry.isFixed?.()) continue
      await entry.close()
      // Its owner hides it, which it learns with the next render.
      await nextTick()
      if (entries.includes(entry)) return false
    }
    return true
  }

  const router = useRouter()
  const mustLeave = useMustLeave()
  onBeforeRouteLeave(async (to, from) => {
    if (mustLeave(to)) return true
    const stays = isStepInHistory(router, from) ? navigation.dismiss() : !(await closeAll())
    return !stays && mayLeave()
  })
  // Also a step to another record of the same kind, or to another view of this page.
  onBeforeRouteUpdate((to, from) => mustLeave(to) || !isStepInHistory(router, from) || !navigation.dismiss())

  const appear = () => void (seenPage = navigation)
  const disappear = () => {
    if (seenPage === navigation) seenPage = null
  }
  appear()
  onActivated(appear)
  onDeactivated(disappear)
  onBeforeUnmount(disappear)
  return navigation
}

/** The browser has changed the address by then; for any other way out it still waits for the page's answer. */
export function isStepInHistory(router: Router, from: RouteLocationNormalized): boolean {
  return router.resolve(router.options.history.location).fullPath !== from.fullPath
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
