import { isRecord } from '@/core/records'
import { storedRecord } from '@/core/storage/storedRecord'

/** A plan that was chosen elsewhere, for the billing page to begin with. */
export interface PendingPayment {
  planCode: string
  extraDevices: unknown
  termMonths: unknown
}

/** Reads the hand-off once; it is gone afterwards, whoever it was meant for. */
export function takePendingPayment(userId: number | undefined): PendingPayment | null {
  const record = storedRecord<PendingPayment>({
    key: 'billing:pendingPayment',
    storage: 'session',
    read: (value) => {
      if (!isRecord(value) || !isRecord(value.plan) || userId === undefined) return null
      const { uid, plan, extra, term } = value
      return uid === userId && typeof plan.code === 'string'
        ? { planCode: plan.code, extraDevices: extra, termMonths: term }
        : null
    },
  })
  const payment = record.read()
  record.remove()
  return payment
}
