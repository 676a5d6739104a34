import { latestWins } from './latestWins'
import { onVisit } from './onVisit'

/**
 * Asked after every wait: is this still the newest load, of the same user, on a screen that is seen? `isReturn` tells
 * that the merchant came (back) to the screen.
 */
type Load = (isCurrent: () => boolean, isReturn: boolean) => Promise<unknown>

/**
 * Loads when the screen appears and again `pause` ms after each load ended. Nothing runs while the page is hidden
 * or another screen stands in front; coming back loads at once, and so does the phone's network when it returns.
 * The result loads now, by hand, in place of a load that still runs.
 *
 * `isOpen` tells after each load whether its answer can still change; otherwise only a return or a hand asks again.
 */
export function pollWhileSeen(
  load: Load,
  pause: number | (() => number),
  isOpen: () => boolean = () => true,
): (isReturn?: boolean) => Promise<void> {
  const begin = latestWins()
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest: unknown

  const isSeen = () => isThere() && document.visibilityState === 'visible'

  async function refresh(isReturn = false): Promise<void> {
    clearTimeout(timer)
    if (!isSeen()) return
    const isCurrent = begin()
    latest = isCurrent
    // The load tells its own failures; the next one comes all the same.
    await load(isCurrent, isReturn).catch(() => {})
    if (latest === isCurrent && isSeen() && isOpen())
      timer = setTimeout(refresh, typeof pause === 'number' ? pause : pause())
  }

  function follow(): void {
    if (isSeen()) return void refresh(true)
    clearTimeout(timer)
    begin()
  }
  const isThere = onVisit(
    () => {
      document.addEventListener('visibilitychange', follow)
      window.addEventListener('online', follow)
      follow()
    },
    () => {
      document.removeEventListener('visibilitychange', follow)
      window.removeEventListener('online', follow)
      follow()
    },
  )
  return refresh
}
