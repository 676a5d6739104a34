import type { RouteLocationRaw, Router } from 'vue-router'

const STEP_TAKES = 1000

/** Opens a page in place of this one and the ones before it, so that going back finds none of them. */
export async function replaceWithPrevious(router: Router, to: RouteLocationRaw, count = 1): Promise<void> {
  if (count > 0) {
    await new Promise((stepped) => {
      window.addEventListener('popstate', stepped, { once: true })
      setTimeout(stepped, STEP_TAKES)
      // Unheard by the router, which would show the page for a moment.
      router.options.history.go(-count, false)
    })
  }
  await router.replace(to)
}
