import type { HistoryState } from 'vue-router'

const KEY = 'redirectOwner'

let owner: number | undefined

/** Notes whose pages are open, at each step of somebody who is signed in. */
export function notePageOwner(userId: number | undefined): void {
  owner = userId
}

/** For the history entry of a sign-in page that leads back to the page which just closed. */
export function redirectState(): HistoryState {
  return owner === undefined ? {} : { [KEY]: owner }
}

/** A page that was taken from somebody opens for nobody else; an address from outside opens for whoever signs in. */
export function isRedirectFor(userId: number): boolean {
  const taken: unknown = (history.state as HistoryState | null)?.[KEY]
  return taken === undefined || taken === userId
}
