import type { HistoryState } from 'vue-router'

// Kept in the history's entries, which outlive a reload and are not there for an address from outside.
const PAGE = 'pageOwner'
const REDIRECT = 'redirectOwner'

const state = () => history.state as HistoryState | null

/** Notes whose page stands, at each step of somebody who is signed in. */
export function notePageOwner(userId: number | undefined): void {
  try {
    history.replaceState({ ...state(), [PAGE]: userId }, '')
  } catch {
    // A browser refuses too many changes in a row; the page then counts as anybody's.
  }
}

/** For the history entry of a sign-in page that leads back to the page which just closed. */
export function redirectState(): HistoryState {
  const owner = state()?.[PAGE]
  return owner === undefined ? {} : { [REDIRECT]: owner }
}

/** A page that was taken from somebody opens for nobody else; an address from outside opens for whoever signs in. */
export function isRedirectFor(userId: number): boolean {
  const taken = state()?.[REDIRECT]
  return taken === undefined || taken === userId
}
