import type { RouteLocationRaw, Router } from 'vue-router'
import { previousEntry } from './previousEntry'

/**
 * Back to the page that asked for this one. Where that stands right before it in the history this is a step back, so that
 * going back from there does not lead here again.
 */
export async function returnTo(router: Router, to: RouteLocationRaw): Promise<void> {
  const before = previousEntry()
  const target = router.resolve(to)
  const standing = before === null ? null : router.resolve(before)
  const isBefore =
    standing?.path === target.path &&
    Object.entries(target.query).every(([key, value]) => standing.query[key] === value)
  if (isBefore) router.back()
  else await router.replace(to)
}
