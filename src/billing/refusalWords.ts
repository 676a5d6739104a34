import type { BillingBlockReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { hasPointsSummary } from './points'
import type { BillingSummary } from './records'

type Words = BillingBlockReason | 'no_credits' | 'quota_used'

/** What a merchant has run out of depends on the plan: some have credits, some a quota, and some neither. */
function wordsFor(reason: BillingBlockReason, summary: BillingSummary | null): Words {
  if (reason !== 'quota_exceeded' || !summary) return reason
  if (!hasPointsSummary(summary)) return 'quota_used'
  return summary.pointsMonthlyTotal > 0 ? reason : 'no_credits'
}

/** Why the merchant's plan refuses a generation. Without the plan at hand, in the words that fit most. */
export function refusalWords(reason: BillingBlockReason, summary: BillingSummary | null) {
  const words = wordsFor(reason, summary)
  return { title: t(`billingBlock.${words}.title`), message: t(`iosApp.block.${words}`) }
}
