import type { RouteLocationNormalized } from 'vue-router'
import { afterPaint } from '@/core/async/afterPaint'

/**
 * Lets the screen mark a tapped tab before its page is built, which takes a slow phone a third of a second. While the app is
 * out of sight nothing is ever painted.
 */
export async function paintTab(
  { meta: to }: Pick<RouteLocationNormalized, 'meta'>,
  { meta: from }: Pick<RouteLocationNormalized, 'meta'>,
): Promise<void> {
  const isOtherTab = to.tab && from.tab && to.tab !== from.tab
  if (isOtherTab && document.visibilityState === 'visible') await afterPaint()
}
