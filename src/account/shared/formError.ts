import { ApiError, gotNoAnswer, serviceErrorText } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { isRecord } from '@/core/records'

/** What a form says about itself: one of the app's texts, or the service's own words. */
export type FormError = { key: string; params?: Record<string, unknown> } | { text: string }

const DEFAULT_WAIT = 60

/** The details of a refusal. A failure on the way to the service has none. */
export function refusalDetails(error: unknown): Record<string, unknown> {
  return error instanceof ApiError && error.code !== undefined && isRecord(error.data) ? error.data : {}
}

/** Seconds until a repeat that came too soon may be tried again; 0 when that was not the trouble. */
export function retryAfterOf(error: unknown): number {
  if (!(error instanceof ApiError) || error.code !== 429) return 0
  const seconds = refusalDetails(error).retryAfterSeconds
  return typeof seconds === 'number' && Number.isFinite(seconds) && seconds > 0
    ? Math.ceil(seconds)
    : DEFAULT_WAIT
}

const IN_MINUTES = {
  'login.tooFrequent': 'login.tooFrequentMin',
  'login.resendWait': 'login.resendWaitMin',
  'login.registerWait': 'login.registerWaitMin',
}
export type WaitKey = keyof typeof IN_MINUTES

/** A wait in seconds, above a minute in minutes. */
export function tooFrequentError(key: WaitKey, seconds: number): FormError {
  return seconds > 60
    ? { key: IN_MINUTES[key], params: { n: Math.ceil(seconds / 60) } }
    : { key, params: { n: seconds } }
}

export function formErrorFrom(
  error: unknown,
  fallbackKey: string,
  networkKey = 'login.networkFailed',
): FormError {
  const text = serviceErrorText(error)
  if (text) return { text }
  return { key: gotNoAnswer(error) ? networkKey : fallbackKey }
}

/** What a refused code says beside its field, while it can still be typed again. */
export function codeErrorFrom(error: unknown): FormError {
  const { reason, attemptsRemaining } = refusalDetails(error)
  return reason === 'invalid'
    ? { key: 'login.codeWrong', params: { n: attemptsRemaining ?? 0 } }
    : formErrorFrom(error, 'login.verifyFailed')
}

export function formErrorText(error: FormError): string {
  return 'text' in error ? error.text : t(error.key, error.params ?? {})
}
