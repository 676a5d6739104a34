/*
 * Turns whatever the update plugin throws into a problem that the dialog can explain: the error's
 * `code` is narrowed to a known one, which callers may also branch on, and then mapped.
 */
import { asRecord } from '@/core/records'

/** What the dialog says about a failed step. */
export type UpdateProblem = 'network' | 'noSpace' | 'checksum' | 'package' | 'installer' | 'generic'

const UPDATE_ERROR_CODES = [
  'INVALID_ARGUMENT',
  'NETWORK',
  'NO_SPACE',
  'CHECKSUM_MISMATCH',
  'PACKAGE_MISMATCH',
  'CANCELLED',
  'INSTALL_NOT_ALLOWED',
  'NOT_DOWNLOADED',
  'BUSY',
] as const
type UpdateErrorCode = (typeof UPDATE_ERROR_CODES)[number] | 'HTTP' | 'UNKNOWN'

/** Why the phone could not do it. */
export function updateErrorCode(error: unknown): UpdateErrorCode {
  const { code } = asRecord(error)
  // `HTTP_503` becomes `HTTP`; `HTTP_50` does not fit and ends as `UNKNOWN`.
  if (typeof code === 'string' && /^HTTP_\d{3}$/.test(code)) return 'HTTP'
  return UPDATE_ERROR_CODES.find((known) => known === code) ?? 'UNKNOWN'
}

const PROBLEMS: Partial<Record<UpdateErrorCode, UpdateProblem>> = {
  NETWORK: 'network',
  HTTP: 'network',
  NO_SPACE: 'noSpace',
  CHECKSUM_MISMATCH: 'checksum',
  PACKAGE_MISMATCH: 'package',
}

/**
 * `BUSY`, for example, has no entry and becomes `generic`.
 */
export const problemOf = (code: UpdateErrorCode): UpdateProblem => PROBLEMS[code] ?? 'generic'
