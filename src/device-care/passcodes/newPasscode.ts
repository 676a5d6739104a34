import { isValidPasscode } from './settingsLock'

/** The field that needs another look, and the error's name. */
export function newPasscodeProblem(passcode: string, confirm: string) {
  if (passcode !== confirm) return { field: 'confirm', code: 'mismatch' } as const
  return isValidPasscode(passcode) ? null : ({ field: 'new', code: 'format' } as const)
}
