import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer, readAnswerIfAny } from '@/core/http/readAnswer'
import { hasId, readEach } from '@/core/records'

/** By these a store sorts its products. */
export interface ProductCategory {
  id: number
  storeId: number
  name: string
  sortOrder?: number
}

function readCategory(value: unknown): ProductCategory | null {
  return hasId(value) ? (value as ProductCategory) : null
}

export function listStoreCategories(storeId: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/stores/${storeId}/categories`, options), (list) =>
    readEach(list, readCategory),
  )
}

export function createStoreCategory(storeId: number, name: string, options?: ApiRequestOptions) {
  return readAnswerIfAny(apiClient.post(path`/stores/${storeId}/categories`, { name }, options), readCategory)
}

export function updateCategory(
  id: number,
  category: { name: string; sortOrder: number },
  options?: ApiRequestOptions,
) {
  return apiClient.put(path`/categories/${id}`, category, options)
}

/** Refused while products belong to it. */
export function deleteCategory(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/categories/${id}`, options)
}
