import { phoneStorage, visitStorage } from '@/core/storage/phoneStorage'

const PENDING = 'social_login_oauth_pending'
const IS_POPUP = 'social_login_oauth_popup'
/** The plugin keeps Google's tokens there, which nobody needs once the service has them. */
const TOKENS = 'capgo_social_login_google_state'

/**
 * In a browser a provider's popup comes back to an address of ours. That window only hands its result to the one
 * that opened it: true means that the app must not start here.
 */
export function completeOAuthPopup(): boolean {
  if (phoneStorage.read(PENDING) === null) return false
  const isPopup =
    Boolean(window.opener) || window.name === 'Google Sign In' || visitStorage.read(IS_POPUP) !== null
  if (!isPopup) return false
  // Loading the plugin is all it takes.
  void import('./socialPlugin')
  return true
}

/**
 * The plugin marks the window that asks as well as its popup. A mark left behind would keep the app from starting
 * here after a reload.
 */
export async function askInPopup<T>(ask: () => Promise<T>): Promise<T> {
  const unmarkThisWindow = () => visitStorage.remove(IS_POPUP)
  window.addEventListener('pagehide', unmarkThisWindow)
  try {
    return await ask()
  } finally {
    window.removeEventListener('pagehide', unmarkThisWindow)
    unmarkThisWindow()
    phoneStorage.remove(PENDING)
    phoneStorage.remove(TOKENS)
  }
}
