import type { BillingPlan, BillingTerm } from '@/billing/records'

type Offer = Omit<BillingPlan, 'terms' | 'currency' | 'imageQuota' | 'videoQuota'> & Partial<BillingPlan>

/** Whole cents: every price is a multiple of a hundred. */
function termOf(plan: Offer, months: BillingTerm['months']): BillingTerm {
  const {
    quarterRatePercent = 100,
    yearRatePercent = 100,
    fixedYearPriceCents,
    extraDevicePriceCents = 0,
  } = plan
  const ratePercent = { 1: 100, 3: quarterRatePercent, 12: yearRatePercent }[months]
  const fixedCents = months === 12 ? fixedYearPriceCents : undefined
  const listCents = plan.priceCents * months
  const planCents = fixedCents ?? (listCents * ratePercent) / 100
  const deviceRate = plan.extraDeviceTermDiscount ? ratePercent : 100
  return {
    months,
    ratePercent,
    planCents,
    listCents,
    discountCents: listCents - planCents,
    extraDeviceCents: (extraDevicePriceCents * months * deviceRate) / 100,
    ...(fixedCents && { fixed: true }),
  }
}

/** An upgrade is charged by the rates and the fixed price, a whole period by its term: both come from the same numbers. */
function offered(offer: Offer): BillingPlan {
  const terms = ([1, 3, 12] as const).map((months) => termOf(offer, months))
  return { currency: 'HKD', imageQuota: 0, videoQuota: 0, terms, ...offer }
}

/** What is sold, and two plans that are not: one to try the service, one that was withdrawn. */
export const CATALOGUE: readonly BillingPlan[] = [
  {
    code: 'free_trial',
    name: 'Trial',
    currency: 'HKD',
    priceCents: 0,
    sortOrder: 0,
    storeQuota: 1,
    deviceQuota: 1,
    imageQuota: 5,
    videoQuota: 0,
  },
  offered({
    code: 'basic',
    name: 'Basic',
    priceCents: 9900,
    sortOrder: 1,
    storeQuota: 1,
    deviceQuota: 2,
    monthlyPoints: 0,
    extraDevicePriceCents: 3000,
    maxExtraDevices: 2,
    quarterRatePercent: 90,
    yearRatePercent: 84,
    fixedYearPriceCents: 99900,
  }),
  offered({
    code: 'starter',
    name: 'Starter',
    priceCents: 14900,
    sortOrder: 2,
    active: false,
    storeQuota: 1,
    deviceQuota: 4,
    monthlyPoints: 200,
  }),
  offered({
    code: 'silver',
    name: 'Normal',
    priceCents: 19900,
    sortOrder: 3,
    storeQuota: 2,
    deviceQuota: 8,
    monthlyPoints: 400,
    extraDevicePriceCents: 3000,
    maxExtraDevices: 4,
    extraDeviceTermDiscount: true,
    quarterRatePercent: 90,
    yearRatePercent: 80,
  }),
  offered({
    code: 'gold',
    name: 'Plus',
    priceCents: 39900,
    sortOrder: 4,
    storeQuota: 5,
    deviceQuota: 20,
    monthlyPoints: 1200,
    extraDevicePriceCents: 2500,
    maxExtraDevices: 5,
    extraDeviceTermDiscount: true,
    quarterRatePercent: 90,
    yearRatePercent: 80,
    fixedYearPriceCents: 383040,
  }),
  offered({
    code: 'diamond',
    name: 'Super',
    priceCents: 79900,
    sortOrder: 5,
    storeQuota: 10,
    deviceQuota: 60,
    imageQuota: 300,
    videoQuota: 600,
    extraDevicePriceCents: 2000,
    maxExtraDevices: 40,
    extraDeviceTermDiscount: true,
    quarterRatePercent: 90,
    yearRatePercent: 80,
  }),
]
