import { useRecord } from '@/core/async/useRecord'
import { ApiError } from '@/core/http/errors'
import { getBillingSummary, listBillingPlans } from '../api'
import type { BillingAccount } from './selection'

/** What is sold and what the merchant has: either says little without the other. */
export function useBillingAccount() {
  // Nobody asked for the readings that follow the first, and what is known stays when they fail.
  let silent = false

  async function request(): Promise<{ data: BillingAccount }> {
    const [{ data: plans }, { data: summary }] = await Promise.all([
      listBillingPlans(),
      getBillingSummary({ silent }),
    ])
    if (typeof summary.planCode !== 'string') throw new ApiError('', { code: -1 })
    silent = true
    return { data: { plans, summary } }
  }
  return useRecord({ request, isMissing: () => false })
}
