import { t } from '@/core/messages/catalog'

/** In months, as plans are paid. */
const BILLING_TERMS = [1, 3, 12] as const
export type TermMonths = (typeof BILLING_TERMS)[number]

export function isBillingTerm(months: unknown): months is TermMonths {
  return BILLING_TERMS.some((term) => term === months)
}

/** How often a plan is paid. Without a period it is paid by the month. */
export function cycleText(months: number | undefined): string {
  switch (months ?? 1) {
    case 1:
      return t('billing.cycleMonthly')
    case 3:
      return t('billing.cycleQuarterly')
    case 12:
      return t('billing.cycleYearly')
    default:
      return t('billing.cycleMonths', { n: months })
  }
}
