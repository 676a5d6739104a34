import { errorCode, serviceErrorText } from './errors'

/** What the service says about a refused request, else the fallback. */
export function clientErrorText(failure: unknown, fallback: string): string {
  const code = errorCode(failure) ?? 0
  return (code >= 400 && code <= 499 && serviceErrorText(failure)) || fallback
}
