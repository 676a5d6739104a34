import type { RouteLocationRaw, Router } from 'vue-router'

const STEP_TAKES = 1000

/** Opens a page in place of this one and the one before it, so that going back finds neither. */
export async function replaceWithPrevious(router: Router, to: RouteLocationRaw): Promise<void> {
  await new Promise((stepped) => {
    window.addEventListener('popstate', stepped, { once: true })
    setTimeout(stepped, STEP_TAKES)
    // Unheard by the router, which would show the page for a moment.
    router.options.history.go(-1, false)
  })
  await router.replace(to)
}
