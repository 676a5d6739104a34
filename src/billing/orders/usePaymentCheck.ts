import { ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { clientErrorText } from '@/core/http/clientErrorText'
import { isClientError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { syncBillingOrder } from '../api'
import type { BillingOrder } from '../records'
import { orderPaymentState } from './order'

/**
 * Has the service ask the payment provider again. Only a refusal is a failure: after anything else nobody knows yet, and
 * whoever reads of a failure pays a second time.
 */
export function usePaymentCheck(take: (order: BillingOrder) => void) {
  const begin = latestWins()
  const isChecking = ref(false)
  const result = shallowRef<{ text: string; isRefusal: boolean } | null>(null)

  async function check(order: BillingOrder): Promise<void> {
    if (isChecking.value) return
    const isCurrent = begin()
    isChecking.value = true
    result.value = null
    try {
      const { data } = await syncBillingOrder(order.id)
      if (!isCurrent()) return
      const known = data.order ?? order
      const isOther = String(known.id) !== String(order.id)
      if (data.order && !isOther) take(data.order)
      if (!data.checked || isOther) result.value = { text: t('billing.odStillUnknown'), isRefusal: false }
      else if (orderPaymentState(known) === 'pending')
        result.value = { text: t('billing.odStillPending'), isRefusal: false }
    } catch (error) {
      if (!isCurrent()) return
      const isRefusal = isClientError(error)
      const text = isRefusal
        ? clientErrorText(error, t('billing.odActionFailed'))
        : t('billing.odStillUnknown')
      result.value = { text, isRefusal }
    }
    isChecking.value = false
  }

  return { isChecking, result, check }
}
