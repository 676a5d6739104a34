import { PASSWORD_RULE } from '@/account/shared/credentials'

/** A message key for every field that needs another look. */
export type RecoveryErrors = Partial<Record<'email' | 'code' | 'password' | 'confirm', string>>

export function checkNewPassword({
  password,
  confirm,
}: {
  password: string
  confirm: string
}): RecoveryErrors {
  if (!password) return { password: 'login.errPassword' }
  if (!PASSWORD_RULE.test(password)) return { password: 'login.errNewPasswordRule' }
  return confirm === password ? {} : { confirm: 'login.errConfirm' }
}
