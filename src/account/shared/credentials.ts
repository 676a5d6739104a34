import { plainDigits } from '@/core/text/digits'

/** 8 to 64 characters on one line, with a letter A to Z and a digit. */
export const PASSWORD_RULE = /^(?=.*[A-Za-z])(?=.*[0-9]).{8,64}$/
export const EMAIL_RULE = /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/
export const CODE_RULE = /^[0-9]{6}$/

/** The code out of what was typed or pasted, perhaps with blanks, or in other digits than the mail's. */
export const codeFrom = (text: string) =>
  plainDigits(text)
    .replace(/[^0-9]/g, '')
    .slice(0, 6)

/** "mei@noodles.hk" as "m***@noodles.hk": enough to recognise one's own address. */
export function maskEmail(email: string): string {
  const [name = '', domain] = email.trim().split('@')
  return domain ? `${name.slice(0, 1)}***@${domain}` : '***'
}

/** A message key for each of the two that needs another look; the second counts once the first is good. */
export function checkNewPassword(
  typed: { password: string; confirm: string },
  ruleKey: string,
): { password?: string; confirm?: string } {
  if (!typed.password) return { password: 'login.errPassword' }
  if (!PASSWORD_RULE.test(typed.password)) return { password: ruleKey }
  return typed.confirm === typed.password ? {} : { confirm: 'login.errConfirm' }
}
