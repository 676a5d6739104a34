/*
 * Checks the sign-in fields and returns message keys by field, none when both pass. A name without
 * "@" needs no further form; one with it must be an email address.
 */
import { EMAIL_RULE } from '@/account/shared/credentials'
import type { FieldErrors, RegistrationForm } from '@/account/shared/useAccountForm'

export function validateSignIn({ username, password }: RegistrationForm): FieldErrors {
  const errors: FieldErrors = {}
  const identifier = username.trim()
  if (!identifier) errors.username = 'login.errIdentifier'
  else if (identifier.includes('@') && !EMAIL_RULE.test(identifier)) {
    errors.username = 'login.errIdentifierEmail'
  }
  if (!password) errors.password = 'login.errPassword'
  return errors
}
