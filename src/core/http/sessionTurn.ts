const PATIENCE = 10_000

/** What one window keeps on the phone takes a moment to reach the others. */
const SETTLES = 200

/** A call whose answer got lost may still reach the service, and would end what the next one brings. */
const ARRIVES = 3000

/** The first may be held by a window that has fallen asleep. Who waited for it in vain keeps order by the second. */
const LOCKS = ['sovella-session', 'sovella-session-awake']

/**
 * Lets the calls that exchange the session's tokens follow each other, in all windows of the browser: of two at the same
 * moment one would come back with tokens that no longer count. Read the session again inside, and tell when no answer
 * came.
 */
export async function inSessionTurn<T>(call: (noteLost: () => void) => Promise<T>): Promise<T> {
  let rest = SETTLES
  const noteLost = () => void (rest = ARRIVES)
  // Older phones have none.
  const { locks } = navigator as Partial<Navigator>
  for (const name of locks ? LOCKS : []) {
    const letGo = await hold(name)
    if (letGo) return call(noteLost).finally(() => setTimeout(letGo, rest))
  }
  return call(noteLost)
}

/** Gives what lets go of the lock, or null when another window did not in good time. */
function hold(name: string): Promise<(() => void) | null> {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), PATIENCE)
  return new Promise((resolve) => {
    const keep = () => {
      clearTimeout(timer)
      return new Promise<void>((letGo) => resolve(letGo))
    }
    navigator.locks.request(name, { signal: patience.signal }, keep).catch(() => resolve(null))
  })
}
