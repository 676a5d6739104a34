import type { BillingOrder } from './records'

/** The refund rules that the app shows now. */
export const REFUND_POLICY_VERSION = 'refund-20261030'

const REFUND_STATUSES = ['processing', 'refunded', 'failed'] as const
export type RefundStatus = (typeof REFUND_STATUSES)[number]

/** The day from which rules hold, or null for a version that names no day. */
export function refundPolicyDate(version: string | null | undefined): Date | null {
  const [, year, month, day] = (/^refund-(\d{4})(\d\d)(\d\d)$/.exec(version ?? '') ?? []).map(Number)
  if (year === undefined || month === undefined || day === undefined) return null
  const date = new Date(year, month - 1, day)
  // The constructor carries 30 February over into March, and takes a year below 100 for one of the last century.
  const exists = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day
  return exists ? date : null
}

export function refundStatusOf(
  order: Pick<BillingOrder, 'refundStatus'> | null | undefined,
): RefundStatus | null {
  return REFUND_STATUSES.find((status) => status === order?.refundStatus) ?? null
}

export function isOrderNumber(value: unknown): value is string {
  return typeof value === 'string' && /^[A-Za-z0-9-]{1,64}$/.test(value)
}
