import type { BillingSummary } from '../records'

/** A tenth is left, or the last one. */
export function isLowQuota(remaining: number | undefined, total: number | undefined): boolean {
  if (remaining === undefined || !total || !(total > 0)) return false
  return remaining <= Math.max(1, Math.floor(total * 0.1))
}

/** The stores and devices in use, and how many of them are more than the plan allows. */
export function capacityCheck(summary: BillingSummary | null | undefined) {
  if (!summary) return null
  const { storesUsed: stores, devicesUsed: devices, storeQuota, deviceQuota } = summary
  if (![stores, devices, storeQuota, deviceQuota].every(Number.isFinite)) return null
  const storeGap = Math.max(0, stores - storeQuota)
  const deviceGap = Math.max(0, devices - deviceQuota)
  return { stores, devices, storeGap, deviceGap, ok: storeGap === 0 && deviceGap === 0 }
}
