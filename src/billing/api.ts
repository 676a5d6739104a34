import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { pageOf, readAnswer } from '@/core/http/readAnswer'
import { asRecord, readEach } from '@/core/records'
import {
  readEntry,
  readPlan,
  readPresent,
  type BillingOrder,
  type BillingPromo,
  type BillingSummary,
  type BillingUsageRecord,
  type PointsRecord,
} from './records'

interface PageQuery {
  page: number
  pageSize: number
}

export function listBillingPlans() {
  return readAnswer(apiClient.get('/billing/plans'), (plans) => readEach(plans, readPlan))
}

export function getBillingSummary(options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/billing/summary', options), readPresent<BillingSummary>)
}

export function getBillingPromo(options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/billing/promo', options), (value): BillingPromo => ({
    show: asRecord(value).show === true,
  }))
}

export function dismissBillingPromo(options?: ApiRequestOptions) {
  return apiClient.post('/billing/promo/dismiss', undefined, options)
}

export function listBillingOrders(query: PageQuery) {
  return readAnswer(
    apiClient.get('/billing/orders', { params: { ...query } }),
    pageOf(readEntry<BillingOrder>),
  )
}

export function listBillingUsage(query: PageQuery) {
  return readAnswer(
    apiClient.get('/billing/usage', { params: { ...query } }),
    pageOf(readEntry<BillingUsageRecord>),
  )
}

export function listBillingPoints(query: PageQuery) {
  return readAnswer(
    apiClient.get('/billing/points', { params: { ...query }, silent: true }),
    pageOf(readEntry<PointsRecord>),
  )
}

/** An answer without an order says that there is none. */
export function getBillingOrder(id: number | string) {
  const answer = apiClient.get(path`/billing/orders/${id}`, { silent: true })
  return readAnswer(answer, readEntry<BillingOrder>, 404)
}

/** Asks the payment provider again. `checked` is false while its answer is still out. */
export function syncBillingOrder(id: number | string) {
  const answer = apiClient.post(path`/billing/orders/${id}/sync`, undefined, { silent: true })
  return readAnswer(answer, (value) => {
    const { order, checked } = asRecord(value)
    return { order: readEntry<BillingOrder>(order), checked: checked !== false }
  })
}
