import { getBillingSummary } from '@/billing/api'
import { refusalWords } from '@/billing/refusalWords'
import type { BillingBlockReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { purchasesHidden } from '@/core/platform/platform'
import { openKitDialog } from '@/ui/dialog/kitDialog'
import { router } from '../router'

let isOpen = false

/** The refusal must not wait long for its words. */
const PLAN_WITHIN = 3000
const readPlan = () =>
  getBillingSummary({ silent: true, timeout: PLAN_WITHIN }).then(
    ({ data }) => data,
    () => null,
  )

/** Says why the merchant's plan refuses a generation. Several refusals at once show one dialog. */
export async function showBillingBlock(reason: BillingBlockReason): Promise<void> {
  if (isOpen) return
  isOpen = true
  try {
    const question = refusalWords(reason, reason === 'quota_exceeded' ? await readPlan() : null)
    if (purchasesHidden()) {
      await openKitDialog({ ...question, confirmText: t('iosApp.block.ok') })
      return
    }
    const wantsSupport = await openKitDialog({
      ...question,
      confirmText: t('billing.contactSupport'),
      cancelText: t('billingBlock.later'),
    })
    if (wantsSupport) await router.push('/settings/support')
  } finally {
    isOpen = false
  }
}
