import { apiClient, type ApiRequestOptions, type PagedList } from '@/core/http/client'
import { path } from '@/core/http/path'
import type { Device } from './devices'

export interface Store {
  id: number
  name: string
  industry: string
  address: string
  intro: string
  logoUrl: string
  /** Older records hold the list as JSON text. */
  images: string[] | string
  devices?: Device[]
}

/** What a store is created and saved with. */
export type StorePayload = Partial<Omit<Store, 'id' | 'devices'>>

export function listStores(query: { page: number; pageSize: number }, options?: ApiRequestOptions) {
  return apiClient.get<PagedList<Store>>('/stores', { ...options, params: query })
}

export function createStore(store: StorePayload) {
  return apiClient.post<Store>('/stores', store)
}

export function updateStore(id: number, store: StorePayload) {
  return apiClient.put<Store>(path`/stores/${id}`, store)
}

export function deleteStore(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/stores/${id}`, options)
}
