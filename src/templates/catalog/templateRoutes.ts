import type { RouteLocationRaw } from 'vue-router'
import { previousEntry } from '@/core/navigation/previousEntry'

const FEEDBACK_PATH = '/settings/feedback'

export function templateDetailPath(key: string): string {
  return `/templates/${key}`
}

export function templateFeedbackRoute(key: string): RouteLocationRaw {
  return { path: FEEDBACK_PATH, query: { template: key } }
}

/** The address one step back, if it lies inside the app. */
function previousAddress(): URL | null {
  const back = previousEntry()
  if (!back?.startsWith('/')) return null
  const address = new URL(back, 'https://app.invalid')
  return address.origin === 'https://app.invalid' ? address : null
}

/** Going back from the template then leads to the feedback that is being written about it. */
export function cameFromTemplateFeedback(key: string): boolean {
  const previous = previousAddress()
  return previous?.pathname === FEEDBACK_PATH && previous.searchParams.get('template') === key
}

const RETURN_MARK = 'tarvoShareReturn'

function setReturnMark(key: string | null): void {
  history.replaceState({ ...(history.state as object | null), [RETURN_MARK]: key }, '')
}

/** Notes in this entry of the history that coming back to the template opens its share sheet again. */
export function markShareReturn(key: string): void {
  if (key) setReturnMark(key)
}

/** True once for a template whose entry was marked. */
export function takeShareReturn(key: string): boolean {
  const mark = (history.state as Record<string, unknown> | null)?.[RETURN_MARK]
  if (!key || mark !== key) return false
  setReturnMark(null)
  return true
}
