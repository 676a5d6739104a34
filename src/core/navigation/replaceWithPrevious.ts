import type { RouteLocationRaw, Router } from 'vue-router'

const STEP_TAKES = 1000

let underWay: Promise<void> | null = null

/** Opens a page in place of this one and the ones before it, so that going back finds none of them. */
export function replaceWithPrevious(router: Router, to: RouteLocationRaw, count = 1): Promise<void> {
  // A second tap would step back once more, past the pages that are meant.
  underWay ??= stepAndReplace(router, to, count).finally(() => (underWay = null))
  return underWay
}

async function stepAndReplace(router: Router, to: RouteLocationRaw, count: number): Promise<void> {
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
