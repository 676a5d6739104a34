import { useUserStore } from '@/core/stores/user'

/**
 * The address one step back in the history, or null. Once signed in, the pages before sign-in count as none:
 * going back to them would only lead here again.
 */
export function previousEntry(): string | null {
  const back: unknown = (history.state as { back?: unknown } | null)?.back
  if (typeof back !== 'string') return null
  const isBeforeSignIn = /^\/(welcome|login)([/?#]|$)/.test(back)
  return isBeforeSignIn && useUserStore().token ? null : back
}
