import { t } from '@/core/messages/catalog'
import { hasPointsSummary } from '../points'
import type { BillingSummary } from '../records'

/** How the account's points or quota are refreshed, taken, and kept when the plan has ended. */
export function planRules(summary: BillingSummary) {
  if (!hasPointsSummary(summary)) {
    const lapse = t('billing.videoSecondsRule')
    return { quota: t('billing.quotaRule'), deduct: t('billing.deductRule'), lapse, neutralLapse: lapse }
  }
  return {
    quota: t('billing.pointsQuotaRule'),
    deduct: t('billing.pointsDeductRule'),
    lapse: t('billing.pointsInactiveRule'),
    /** Where the app sells nothing it speaks of no renewal. */
    neutralLapse: t('billing.pointsInactiveRuleNeutral'),
  }
}
