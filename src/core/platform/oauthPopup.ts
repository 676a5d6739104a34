/**
 * In a browser a provider's popup comes back to an address of ours. That window only hands its result to the one
 * that opened it: true means that the app must not start here.
 */
export function completeOAuthPopup(): boolean {
  try {
    if (localStorage.getItem('social_login_oauth_pending') === null) return false
    const isPopup =
      Boolean(window.opener) ||
      window.name === 'Google Sign In' ||
      sessionStorage.getItem('social_login_oauth_popup') !== null
    if (!isPopup) return false
  } catch {
    return false
  }
  // Loading the plugin is all it takes.
  void import('./socialPlugin')
  return true
}
