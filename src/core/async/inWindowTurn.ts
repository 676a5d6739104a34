const PATIENCE = 10_000

/** What one window keeps on the phone takes a moment to reach the others. */
const SETTLES = 200

/** A call whose answer got lost may still reach the service, and would mix with the next one. */
export const ARRIVES = 3000

/** The first may be held by a window that has fallen asleep. Who waited for it in vain keeps order by the second. */
const locksOf = (subject: string) => [`sovella-${subject}`, `sovella-${subject}-awake`]

/**
 * Lets the calls about one subject follow each other, in all windows of the browser. Read again inside what another one
 * may have changed, and tell when no answer came.
 */
export async function inWindowTurn<T>(
  subject: string,
  call: (noteLost: () => void) => Promise<T>,
): Promise<T> {
  let rest = SETTLES
  const noteLost = () => void (rest = ARRIVES)
  // Older phones have none.
  const { locks } = navigator as Partial<Navigator>
  for (const name of locks ? locksOf(subject) : []) {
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
