import { formErrorText, tooFrequentError } from './formError'

/** A button's text: the wait as long as there is one, then what the button does. */
export function waitLabel(
  t: (key: string, params?: Record<string, unknown>) => string,
  countdown: number,
  waitKey: string,
  key: string,
): string {
  return countdown > 0 ? formErrorText(t, tooFrequentError(waitKey, countdown)) : t(key)
}
