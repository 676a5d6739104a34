import { apiClient, type ApiRequestOptions, type PagedList } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { path } from '@/core/http/path'
import type {
  BillingOrder,
  BillingPlan,
  BillingPromo,
  BillingSummary,
  BillingUsageRecord,
  PointsRecord,
} from './records'

interface PageQuery {
  page: number
  pageSize: number
}

export function listBillingPlans() {
  return apiClient.get<BillingPlan[] | null>('/billing/plans')
}

export function getBillingSummary(options?: ApiRequestOptions) {
  return apiClient.get<BillingSummary | null>('/billing/summary', options)
}

export function getBillingPromo(options?: ApiRequestOptions) {
  return apiClient.get<BillingPromo | null>('/billing/promo', options)
}

export function dismissBillingPromo(options?: ApiRequestOptions) {
  return apiClient.post('/billing/promo/dismiss', undefined, options)
}

export function listBillingOrders(query: PageQuery) {
  return apiClient.get<PagedList<BillingOrder>>('/billing/orders', { params: { ...query } })
}

export function listBillingUsage(query: PageQuery) {
  return apiClient.get<PagedList<BillingUsageRecord>>('/billing/usage', { params: { ...query } })
}

export function listBillingPoints(query: PageQuery) {
  return apiClient.get<PagedList<PointsRecord>>('/billing/points', { params: { ...query }, silent: true })
}

export function getBillingOrder(id: number | string) {
  return apiClient.get<BillingOrder>(path`/billing/orders/${id}`, { silent: true })
}

/** Asks the payment provider again. `checked` is false while its answer is still out. */
export function syncBillingOrder(id: number | string) {
  return apiClient.post<{ order?: BillingOrder; checked?: boolean }>(
    path`/billing/orders/${id}/sync`,
    undefined,
    { silent: true },
  )
}

/** No answer came, so the screen speaks of the connection and not of the service. */
export function isOfflineError(error: unknown): boolean {
  return !navigator.onLine || (error instanceof ApiError && error.isTransportError && !error.response)
}
