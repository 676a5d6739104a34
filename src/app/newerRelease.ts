/**
 * A new release on the web takes the scripts of the old one away: in an app that has stayed open since, no further page
 * would ever load.
 */
export async function isNewerReleaseOut(entry = ownEntry()): Promise<boolean> {
  if (!entry) return false
  try {
    const answer = await fetch('/', { cache: 'no-store' })
    const page = await answer.text()
    return answer.ok && page.includes('type="module"') && !page.includes(entry)
  } catch {
    return false
  }
}

const ownEntry = () => document.querySelector('script[type="module"][src]')?.getAttribute('src')

let isAsked = false

/** For a page that waits for a script of its own. Whoever has unsaved work there may stay, and is asked only once. */
export async function reloadForNewerRelease(): Promise<void> {
  if (isAsked || !(await isNewerReleaseOut())) return
  isAsked = true
  location.reload()
}
