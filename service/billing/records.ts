import type { BillingOrder, PointsRecord } from '@/billing/records'

/** An account's plan. Without a record the account has none. */
export interface Subscription {
  accountId: number
  planCode: string
  termMonths: number
  endsAt: number
  storeQuota: number
  /** With the devices that were bought on top of the plan. */
  deviceQuota: number
  extraDevices?: number
  /** Takes its place with the next period. */
  nextPlanCode?: string
  /** Of the period, and what is left of them; videos count in seconds. */
  images: { total: number; left: number }
  videoSeconds: { total: number; left: number }
  /** Only where the plan is paid with points. */
  points?: { monthly: number; used: number; extra: number }
}

/** As the app knows it, with times as numbers. */
export interface Order extends Omit<BillingOrder, 'id' | 'createdAt' | 'paidAt' | 'refundedAt'> {
  id: number
  accountId: number
  createdAt: number
  paidAt?: number
  refundedAt?: number
  /** How often the merchant had its payment checked. */
  timesAsked: number
}

/** What moved an account's extra points before the service kept what each generation costs. */
export interface PointsMovement extends Omit<PointsRecord, 'createdAt'> {
  accountId: number
  at: number
}
