import { checkNewPassword, EMAIL_RULE } from '@/account/shared/credentials'
import type { FieldErrors, RegistrationForm } from '@/account/shared/useAccountForm'
import { trimmed } from '@/core/text/trimmed'

const CONTROL_CHARACTER = /[\u0000-\u001f\u007f]/

/** A message key for every field that needs another look. */
export function validateRegistration(form: RegistrationForm): FieldErrors {
  const errors: FieldErrors = checkNewPassword(form, 'login.errPasswordRule')
  const username = form.username.trim()
  const nickname = trimmed(form.nickname)

  if (!username) errors.username = 'login.errUsername'
  // Sign-in would take it for an e-mail address.
  else if (username.includes('@')) errors.username = 'login.errUsernameAt'
  else if (username.length < 3 || username.length > 50) errors.username = 'login.errUsernameLen'

  if (!EMAIL_RULE.test(form.email.trim())) errors.email = 'login.errEmail'
  if (Array.from(nickname).length > 30 || CONTROL_CHARACTER.test(nickname)) {
    errors.nickname = 'login.errNickname'
  }
  if (!form.agree) errors.agree = 'login.errAgree'
  return errors
}
