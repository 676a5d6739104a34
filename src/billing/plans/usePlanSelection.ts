import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { useRoute } from 'vue-router'
import { isSameQuery } from '@/core/navigation/isSameQuery'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { purchasesHidden } from '@/core/platform/platform'
import { useUserStore } from '@/core/stores/user'
import { takePendingPayment } from '../pendingPayment'
import { planChoice } from './planChoice'
import {
  NO_SELECTION,
  runningPlan,
  selectionSince,
  wantedSelection,
  type BillingAccount,
  type Selection,
} from './selection'

export type BillingView = 'overview' | 'plans' | 'configure'

/**
 * What is chosen on the page of the plans. The address keeps it, so that a reload and a step back find it again. Where the
 * app sells nothing there is only the overview.
 */
export function usePlanSelection(account: () => BillingAccount | null) {
  const route = useRoute()
  const user = useUserStore()
  const changeQuery = usePageQuery({ staysInPlace: true })

  const sellsNothing = purchasesHidden()
  const view = ref<BillingView>(sellsNothing ? 'overview' : 'plans')
  const selection = shallowRef<Selection>(NO_SELECTION)

  function begin(known: BillingAccount): void {
    const handed = takePendingPayment(user.userInfo?.id)
    if (sellsNothing) return
    // On the way back from an order that was paid, the address holds what was chosen before. A preset names no plan.
    const { running = runningPlan(known) } = route.query
    const query = running === runningPlan(known) ? route.query : {}
    const { plan = handed?.planCode, extra = handed?.extraDevices, term = handed?.termMonths } = query
    selection.value = wantedSelection(known, { plan, extra, term })
    if (query.view === 'configure' && selection.value.code) view.value = 'configure'
  }

  watch(account, (known, before) => {
    if (!known) return
    if (!before) begin(known)
    else if (!sellsNothing) selection.value = selectionSince(before, known, selection.value)
  })

  const choice = computed(() => {
    const known = account()
    return known && planChoice(known, selection.value)
  })

  const ownQuery = computed(() => {
    const known = account()
    if (!known) return null
    if (view.value === 'overview') return {}
    if (!choice.value) return { view: view.value }
    const { plan, extraDevices, months } = choice.value
    return {
      view: view.value,
      plan: plan.code,
      extra: String(extraDevices),
      term: String(months),
      running: runningPlan(known),
    }
  })
  watch(ownQuery, (own) => {
    if (!own) return
    void changeQuery(
      ({ view: _view, plan: _plan, extra: _extra, term: _term, running: _running, ...others }) => {
        const query = { ...others, ...own }
        return isSameQuery(query, route.query) ? null : query
      },
    )
  })

  return {
    view,
    selection,
    choice,
    async show(next: BillingView): Promise<void> {
      view.value = next
      await nextTick()
      window.scrollTo(0, 0)
    },
  }
}
