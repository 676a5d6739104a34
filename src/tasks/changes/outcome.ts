import { serviceErrorText } from '@/core/http/errors'
import { asRecord, isRecord } from '@/core/records'

/** The service refused the request, so nothing was done. After any other failure it may have been. */
export function hasClientErrorCode(error: unknown): error is { code: number } {
  return (
    isRecord(error) && Number.isInteger(error.code) && Number(error.code) >= 400 && Number(error.code) < 500
  )
}

export function isChangeNotFound(error: unknown): boolean {
  return isRecord(error) && error.code === 404 && errorCodeOf(error) === 'change_not_found'
}

/** The service's own words for a refusal; empty when it was in trouble itself or did not answer. */
export function refusalText(error: unknown): string {
  const { code } = asRecord(error)
  return Number.isInteger(code) && Number(code) < 500 ? serviceErrorText(error) : ''
}

export function errorCodeOf(error: unknown): unknown {
  return asRecord(asRecord(error).data).errorCode
}
