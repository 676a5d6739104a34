import { asNumber, isRecord, readAsIs, readEach } from '@/core/records'

/** What one unit costs in points; a video counts by the second. */
export interface PointsPrices {
  image: number
  video720p: number
  video1080p: number
}

/** The account's plan, what it allows and what of that is used. Amounts are cents, times are texts. */
export interface BillingSummary {
  /** "none" without a plan. */
  planCode: string
  status: 'active' | 'expired' | 'none'
  termMonths: number
  subscriptionEndAt?: string
  currentPeriodEnd?: string
  storeQuota: number
  /** Extra devices included. */
  deviceQuota: number
  storesUsed: number
  devicesUsed: number
  extraDevices?: number
  imageQuotaTotal: number
  imageQuotaRemaining: number
  /** Seconds, as is what remains. */
  videoQuotaTotal: number
  videoQuotaRemaining: number
  canUseImage: boolean
  canUseVideo: boolean
  /** These stand on accounts that pay with points: see `hasPointsSummary`. */
  pointsMonthlyTotal?: number
  pointsMonthlyUsed?: number
  pointsMonthlyRemaining?: number
  /** Never expire and are used after the monthly ones. */
  pointsExtra?: number
  pointsAvailable?: number
  pointsPrices?: PointsPrices
  /** Awaits payment; without an id there is none. */
  pendingOrder?: { id?: number | string; planCode: string }
  /** Takes effect with the next period. */
  nextPlanCode?: string
}

export interface BillingTerm {
  months: 1 | 3 | 12
  ratePercent: number
  planCents: number
  listCents: number
  discountCents: number
  /** For the whole term; absent means the monthly price times the months. */
  extraDeviceCents?: number
  /** A price of its own instead of a rate. */
  fixed?: boolean
}

export interface BillingPlan {
  code: string
  name: string
  currency: string
  priceCents: number
  extraDevicePriceCents?: number
  maxExtraDevices?: number
  storeQuota: number
  deviceQuota: number
  imageQuota: number
  videoQuota: number
  monthlyPoints?: number
  sortOrder: number
  /** False once it is no longer sold. */
  active?: boolean
  /** Without any, the plan is sold by the month at `priceCents`. */
  terms?: BillingTerm[]
  quarterRatePercent?: number
  yearRatePercent?: number
  fixedYearPriceCents?: number
  /** An upgrade charges extra devices at the term's rate too. */
  extraDeviceTermDiscount?: boolean
}

export interface BillingPromo {
  show: boolean
}

/** What an order bought, as recorded when it was placed. */
export interface OrderEntitlements {
  storeQuota?: number
  deviceQuota?: number
  monthlyPoints?: number
  imageQuota: number
  videoQuota: number
}

export interface BillingOrder {
  id: number | string
  orderNo: string
  planCode: string
  termMonths: number
  changeType: 'subscribe' | 'trial_to_paid' | 'repurchase' | 'upgrade' | 'renew'
  extraDevices?: number
  discountCents?: number
  amountCents: number
  currency?: string
  paymentMethod: string
  /** A leading "mock_" marks a simulated payment and changes nothing else. */
  paymentStatus: string
  createdAt: string
  paidAt?: string
  entitlements?: OrderEntitlements
  refundPolicyVersion?: string
  refundStatus?: string
  refundedCents?: number
  refundedAt?: string
}

/** What one generation took of the quota or the points. */
export interface BillingUsageRecord {
  id: number | string
  outputType: 'image' | 'video'
  quantity: number
  points?: number
  status: 'consumed' | 'pending' | 'released'
  adTitle?: string
  createdAt: string
}

/** One movement of the points that never expire. */
export interface PointsRecord {
  id: number | string
  kind: 'grant' | 'deduct' | 'consume' | 'refund'
  amount: number
  balanceAfter: number
  createdAt: string
}

type ReadField = (key: string, field: unknown) => unknown

/** A record with all that it holds. What came as null is as good as absent. */
export function readPresent<T>(value: unknown, readField: ReadField = (_, field) => field): T | null {
  if (!isRecord(value)) return null
  return JSON.parse(JSON.stringify(value), (key, field) => readField(key, field) ?? undefined) as T
}

const WORDS = ['code', 'name', 'currency']

/** A price that came as its text would be strung to the next one instead of added. A period without one is not sold. */
export function readPlan(value: unknown): BillingPlan | null {
  const plan = readPresent<BillingPlan>(value, (key, field) =>
    typeof field === 'string' && !WORDS.includes(key) ? asNumber(field) : field,
  )
  const terms = readEach(plan?.terms, readAsIs<BillingTerm>)
  return plan && { ...plan, terms: terms.filter(({ planCents }) => Number.isFinite(planCents)) }
}

/** An order, or a line of what was used: one that can be told from the others. */
export function readEntry<Entry extends { id: number | string }>(value: unknown): Entry | null {
  const entry = readPresent<Entry>(value)
  return entry?.id ? entry : null
}
