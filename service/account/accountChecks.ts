import { both, matching, oneOf, record, text, trimmed } from '../core/checks'

export const email = both(text({ max: 100 }), matching(/^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/))
/** A name with "@" would be taken for an e-mail address at sign-in. */
export const username = both(trimmed(), matching(/^[^@]{3,50}$/))
export const nickname = both(trimmed(30), matching(/^\P{Cc}+$/u))
/** Whatever somebody types as a password; a new one has to be a good one, too. */
export const password = text({ min: 1 })
export const code = matching(/^\d{6}$/)
export const token = text({ min: 1, max: 500 })

/** What a social sign-in hands over; each provider has its own proof. */
export const credential = record(
  { provider: oneOf('google', 'apple', 'facebook'), platform: oneOf('ios', 'android', 'web') },
  { idToken: token, accessToken: token, authorizationCode: token, nonce: token, displayName: trimmed() },
)
