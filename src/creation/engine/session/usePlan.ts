import { computed, ref, shallowRef } from 'vue'
import { getBillingSummary } from '@/billing/api'
import type { BillingSummary } from '@/billing/records'
import { latestWins } from '@/core/async/latestWins'
import { useUserStore } from '@/core/stores/user'
import type { CreationDraft } from '../draft/creationDraft'
import { planTerms } from './planTerms'

/** What the merchant's plan says about generating the draft. */
export function usePlan(draft: () => CreationDraft) {
  const user = useUserStore()
  const begin = latestWins()
  const summary = shallowRef<BillingSummary | null>(null)
  const isLoading = ref(false)
  const hasFailed = ref(false)

  async function load(): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    hasFailed.value = false
    const { data } = await getBillingSummary({ silent: true }).catch(() => ({ data: null }))
    if (!isCurrent()) return
    summary.value = typeof data?.canUseImage === 'boolean' ? data : null
    hasFailed.value = summary.value === null
    isLoading.value = false
  }

  const terms = computed(() => summary.value && planTerms(summary.value, draft(), user.isAdmin))

  return {
    summary,
    /** Null until the plan is known. */
    terms,
    isLoading,
    hasFailed,
    load,
  }
}

export type Plan = ReturnType<typeof usePlan>
