import { ApiError } from '@/core/http/errors'
import { isRecord } from '@/core/records'

/** What is still in a store that was to be deleted. */
export type StoreDeleteConflict =
  | { reason: 'devices'; devices: number }
  /** Works in the recycle bin count too. */
  | { reason: 'content'; ads: number; products: number }

export function readDeleteConflict(error: unknown): StoreDeleteConflict | null {
  if (!(error instanceof ApiError) || error.code !== 409 || !isRecord(error.data)) return null
  const { reason, devices, ads, products } = error.data
  if (reason === 'devices') return { reason, devices: Number(devices) || 0 }
  return reason === 'content' ? { reason, ads: Number(ads) || 0, products: Number(products) || 0 } : null
}
