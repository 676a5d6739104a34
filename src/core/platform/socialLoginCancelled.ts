/**
 * Gives a cancelled sign-in one error class, and recognises cancellation in whatever a provider
 * threw, first by its code and then by its words.
 */
export class SocialLoginCancelledError extends Error {
  readonly code = 'USER_CANCELLED'

  constructor() {
    super('User cancelled authorization')
    this.name = 'SocialLoginCancelledError'
  }
}

// Each provider and platform says it in its own way.
const CANCELLED_WORDS = [
  'user_cancelled',
  'user cancelled',
  'user canceled',
  'popup closed',
  'login cancelled',
  'login canceled',
  'authorizationerror error 1001',
  'asauthorizationerrorunknown',
]

export function isSocialLoginCancelled(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false
  const { code, message, error: detail } = error as Record<string, unknown>
  if (code === 'USER_CANCELLED' || code === 'ERR_CANCELED') return true
  // The detail is read only where there is no message. Lower case matters, as the list is written
  // in it.
  const words = String(message || detail || '').toLowerCase()
  return CANCELLED_WORDS.some((cancelled) => words.includes(cancelled))
}
