/** 8 to 64 characters on one line, with a letter A to Z and a digit. */
export const PASSWORD_RULE = /^(?=.*[A-Za-z])(?=.*[0-9]).{8,64}$/
export const EMAIL_RULE = /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/
export const CODE_RULE = /^[0-9]{6}$/

/** "mei@noodles.hk" as "m***@noodles.hk": enough to recognise one's own address. */
export function maskEmail(email: string): string {
  const [name = '', domain] = email.trim().split('@')
  return domain ? `${name.slice(0, 1)}***@${domain}` : '***'
}
