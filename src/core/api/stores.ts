import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { pageOf, readAnswer, readAnswerIfAny } from '@/core/http/readAnswer'
import { hasId, readEach } from '@/core/records'
import { readDevice, type Device } from './devices'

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

export function readStore(value: unknown): Store | null {
  if (!hasId(value)) return null
  const store = value as Store
  return Array.isArray(store.devices) ? { ...store, devices: readEach(store.devices, readDevice) } : store
}

/** What a store is created and saved with. */
export type StorePayload = Partial<Omit<Store, 'id' | 'devices'>>

export function listStores(query: { page: number; pageSize: number }, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/stores', { ...options, params: query }), pageOf(readStore))
}

export function createStore(store: StorePayload) {
  return readAnswer(apiClient.post('/stores', store), readStore)
}

export function updateStore(id: number, store: StorePayload) {
  return readAnswerIfAny(apiClient.put(path`/stores/${id}`, store), readStore)
}

export function deleteStore(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/stores/${id}`, options)
}
