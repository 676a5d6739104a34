/*
 * Checks which windows completeOAuthPopup takes for a provider's popup, and what askInPopup clears
 * once the question has ended. The signs are entries in the two browser storages and the window's
 * name. A mocked plugin module records that it was loaded.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { askInPopup, completeOAuthPopup } from './oauthPopup'

const plugin = vi.hoisted(() => ({ loaded: vi.fn() }))
vi.mock('./socialPlugin', () => {
  plugin.loaded()
  return {}
})

const pending = () => localStorage.setItem('social_login_oauth_pending', '{}')
const marked = () => sessionStorage.setItem('social_login_oauth_popup', 'nonce')

afterEach(() => void (window.name = ''))

it.each([
  ['an ordinary tab', [], false],
  ['a tab beside an unfinished sign-in', [pending], false],
  ['a window that a finished sign-in left marked', [marked], false],
  ['a marked popup', [pending, marked], true],
  ['a popup by its name', [pending, () => void (window.name = 'Google Sign In')], true],
])('%s is a popup: %3$s', async (_, signs, isPopup) => {
  for (const leaveSign of signs) leaveSign()
  expect(completeOAuthPopup()).toBe(isPopup)
  // The plugin is imported without being awaited, so the mock's factory has run only once that
  // import settles.
  await vi.dynamicImportSettled()
  if (isPopup) expect(plugin.loaded).toHaveBeenCalled()
})

it('what Google gave does not stay in the browser', async () => {
  await askInPopup(async () => localStorage.setItem('capgo_social_login_google_state', '{"idToken":"t"}'))
  expect(localStorage).toHaveLength(0)
})

it('the app starts again in the window that asked, whether the popup was closed or still stands open', async () => {
  const closed = askInPopup(() => {
    pending()
    marked()
    // Stands for leaving the page mid-question: the listener drops the mark, so the pending entry
    // alone no longer makes a popup.
    window.dispatchEvent(new Event('pagehide'))
    expect(completeOAuthPopup()).toBe(false)
    // Marked anew, so that the clean-up after the rejection has something to remove.
    marked()
    return Promise.reject(new Error('Popup closed'))
  })
  await expect(closed).rejects.toThrow('Popup closed')
  expect(completeOAuthPopup()).toBe(false)
  expect(localStorage.getItem('social_login_oauth_pending')).toBeNull()
})
