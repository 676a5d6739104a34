export interface ApiEnvelope<T = unknown> {
  code: number
  message: string
  data: T
}

/**
 * What a failed call rejects with. `code` and `data` come from the service's envelope; `response` stands when an
 * answer came with an HTTP status outside 2xx; a transport error without it got no answer at all.
 */
export class ApiError extends Error {
  readonly code?: number
  readonly data?: unknown
  readonly isTransportError: boolean
  readonly response?: { status: number; data: unknown }
  /** True when the app itself gave the request up. */
  readonly aborted: boolean

  constructor(
    message: string,
    details: Partial<Pick<ApiError, 'code' | 'data' | 'isTransportError' | 'response' | 'aborted'>>,
  ) {
    super(message)
    this.name = 'ApiError'
    this.code = details.code
    this.data = details.data
    this.isTransportError = details.isTransportError ?? false
    this.response = details.response
    this.aborted = details.aborted ?? false
  }

  static fromEnvelope({ code, message, data }: ApiEnvelope): ApiError {
    return new ApiError(message, { code, data })
  }
}

function field(value: unknown, name: string): unknown {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>)[name] : undefined
}

/** The body of an answer as an envelope; anything else counts as a failure without words. */
export function readEnvelope(body: unknown): ApiEnvelope {
  const code = field(body, 'code')
  const message = field(body, 'message')
  return {
    code: typeof code === 'number' ? code : -1,
    message: typeof message === 'string' ? message : '',
    data: field(body, 'data'),
  }
}

/** The envelope's code, else the HTTP status, else null. */
export function errorCode(error: unknown): number | null {
  const code = field(error, 'code')
  if (Number.isInteger(code)) return code as number
  const status = field(field(error, 'response'), 'status')
  return Number.isInteger(status) ? (status as number) : null
}

/** Nobody can say whether the service has heard of it. */
export function gotNoAnswer(error: unknown): boolean {
  return error instanceof ApiError && error.isTransportError && !error.response
}

/** Whoever reads it is told of their connection, and nothing of the service. */
export function isOfflineError(error: unknown): boolean {
  return !navigator.onLine || gotNoAnswer(error)
}

/** The service does not offer the call at all, as an older one would answer. */
export function isHttpNotFound(error: unknown): boolean {
  return error instanceof ApiError && error.isTransportError && error.response?.status === 404
}

/** The service offers the call and knows no such record. */
export function isRecordMissing(error: unknown): boolean {
  return error instanceof ApiError && error.code === 404
}

/** The reason that the service names, in an envelope or in the body of an HTTP refusal. */
export function errorReason(error: unknown): string {
  const body = field(field(error, 'response'), 'data')
  const reason = field(field(error, 'data') ?? field(body, 'data'), 'reason')
  return typeof reason === 'string' ? reason : ''
}

function isEnvelope(value: unknown): value is ApiEnvelope {
  const isThrown = value instanceof Error
  return !isThrown && typeof field(value, 'code') === 'number' && field(value, 'data') !== undefined
}

/** The service's own words for the user, or the empty text. What the browser or the app threw has none. */
export function serviceErrorText(error: unknown): string {
  const isFailedCall = error instanceof ApiError
  if (!isFailedCall && !isEnvelope(error)) return ''
  const source = isFailedCall && error.isTransportError ? error.response?.data : error
  const message = field(source, 'message')
  return typeof message === 'string' ? message : ''
}

export function isClientError(error: unknown): boolean {
  const code = errorCode(error)
  return code !== null && code >= 400 && code <= 499 && code !== 408
}

/** A submission that failed in any other way may still have reached the service. */
export function isNonRetryableError(error: unknown): boolean {
  return isClientError(error) || field(error, 'code') === 2002
}

/** The service has answered no, be it in a code of its own. For what is paid or published, that is not certain enough. */
export const isRefused = (error: unknown) => isClientError(error) || (errorCode(error) ?? 0) >= 600

/** The service turned away whoever asks, or gave up waiting, and has not looked at what was sent. */
export function isUnread(error: unknown): boolean {
  return [401, 403, 408, 429].includes(errorCode(error) ?? 0)
}

export const BILLING_BLOCK_REASONS = [
  'quota_exceeded',
  'unsupported_output',
  'no_subscription',
  'subscription_inactive',
  'plan_unavailable',
] as const
export type BillingBlockReason = (typeof BILLING_BLOCK_REASONS)[number]

export const PRICE_CHANGE_REASONS = ['price_changed', 'product_unavailable'] as const
export type PriceChangeReason = (typeof PRICE_CHANGE_REASONS)[number]

const AD_CONFLICT_REASONS = ['ad_live', 'edit_conflict', 'ad_in_use'] as const
export type AdConflictReason = (typeof AD_CONFLICT_REASONS)[number]

function envelopeReason<T extends string>(error: unknown, reasons: readonly T[]): T | null {
  const reason = field(field(error, 'data'), 'reason')
  return reasons.find((known) => known === reason) ?? null
}

export function billingBlockReason(error: unknown): BillingBlockReason | null {
  return field(error, 'code') === 403 ? envelopeReason(error, BILLING_BLOCK_REASONS) : null
}

export function isBillingBlockError(error: unknown): boolean {
  return billingBlockReason(error) !== null
}

export function isAIConsentRequiredError(error: unknown): boolean {
  return field(error, 'code') === 403 && envelopeReason(error, ['ai_consent_required']) !== null
}

export function priceChangeReason(error: unknown): PriceChangeReason | '' {
  return typeof field(error, 'code') === 'number' ? (envelopeReason(error, PRICE_CHANGE_REASONS) ?? '') : ''
}

export function adConflictReason(error: unknown): AdConflictReason | '' {
  return field(error, 'code') === 409 ? (envelopeReason(error, AD_CONFLICT_REASONS) ?? '') : ''
}
