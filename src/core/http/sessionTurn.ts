const PATIENCE = 10_000

/** The first may be held by a window that has fallen asleep. Who waited for it in vain keeps order by the second. */
const LOCKS = ['sovella-session', 'sovella-session-awake']

/**
 * Lets the calls that exchange the session's tokens follow each other, in all windows of the browser: of two at the same
 * moment one would come back with tokens that no longer count. Read the session again inside.
 */
export async function inSessionTurn<T>(call: () => Promise<T>): Promise<T> {
  // Older phones have none.
  const { locks } = navigator as Partial<Navigator>
  let running: Promise<T> | undefined
  const begin = () => (running ??= call())
  for (const lock of LOCKS) {
    if (locks && !running) await hold(locks, lock, begin)
  }
  return begin()
}

async function hold(locks: LockManager, lock: string, begin: () => Promise<unknown>): Promise<void> {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), PATIENCE)
  const follow = () => {
    clearTimeout(timer)
    return begin()
  }
  // How the call itself ended is told to whoever made it.
  await locks.request(lock, { signal: patience.signal }, follow).catch(() => {})
}
