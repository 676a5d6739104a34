import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { errorCode, errorReason } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { pageOf, readAnswer } from '@/core/http/readAnswer'
import { asRecord, isId } from '@/core/records'
import { readProduct, type Product, type ProductPayload } from './productRecord'

export interface ProductQuery {
  page: number
  pageSize: number
  keyword?: string
}

/** Of one store, and with a category only what belongs to it. */
export function listStoreProducts(
  storeId: number,
  { keyword, categoryId, ...page }: ProductQuery & { categoryId?: number },
  options?: ApiRequestOptions,
) {
  const params = { ...page, keyword: keyword || undefined, categoryId: categoryId || undefined }
  return readAnswer(
    apiClient.get(path`/stores/${storeId}/products`, { ...options, params }),
    pageOf(readProduct),
  )
}

/** Of all the merchant's stores. */
export function listProducts({ keyword, ...page }: ProductQuery, options?: ApiRequestOptions) {
  const params = { ...page, keyword: keyword || undefined }
  return readAnswer(apiClient.get('/products', { ...options, params }), pageOf(readProduct))
}

export function getProduct(id: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/products/${id}`, options), readProduct)
}

export function createProduct(product: ProductPayload, options?: ApiRequestOptions) {
  return readAnswer(apiClient.post('/products', product, options), readProduct)
}

/** Changes the fields that are sent. With `expectedUpdatedAt`, only while nobody else has saved the product since. */
export function updateProduct(
  id: number,
  changes: Partial<ProductPayload> & { expectedUpdatedAt?: string },
  options?: ApiRequestOptions,
) {
  return readAnswer(apiClient.put(path`/products/${id}`, changes, options), readProduct)
}

export function deleteProduct(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/products/${id}`, options)
}

export interface ProductImageRequest {
  /** The same makes one photo, however often it is sent. */
  requestId: string
  name: string
  description: string
  productId: number
  /** Only from who may choose; the empty text leaves the choice to the service. */
  model?: string
}

/** Has the AI make a photo. `getGenerationTask` tells how far it is; its result holds `images`. */
export function createProductImageTask(request: ProductImageRequest) {
  const answer = apiClient.post('/ai/product-image', request, { aiProcessing: true, silent: true })
  return readAnswer(answer, (value) => {
    const { taskId } = asRecord(value)
    return isId(taskId) ? { taskId } : null
  })
}

/** The newer product that a save ran into, if that is why it failed. */
export function conflictProductOf(failure: unknown): Product | null {
  if (errorCode(failure) !== 409 || errorReason(failure) !== 'product_conflict') return null
  return readProduct(asRecord(asRecord(failure).data).product)
}

/** Somebody has deleted the product, or it belongs to somebody else. */
export function isProductNotFound(failure: unknown): boolean {
  return errorCode(failure) === 404 && errorReason(failure) === 'product_not_found'
}
