import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'

/** By these a store sorts its products. */
export interface ProductCategory {
  id: number
  storeId: number
  name: string
  sortOrder?: number
}

export function listStoreCategories(storeId: number, options?: ApiRequestOptions) {
  return apiClient.get<ProductCategory[]>(path`/stores/${storeId}/categories`, options)
}

export function createStoreCategory(storeId: number, name: string, options?: ApiRequestOptions) {
  return apiClient.post<ProductCategory>(path`/stores/${storeId}/categories`, { name }, options)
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
