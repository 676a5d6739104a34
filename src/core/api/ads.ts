import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { pageOf, readAnswer } from '@/core/http/readAnswer'
import { readAdRecord, type Ad } from './adRecord'

const silent = { silent: true }

export interface AdQuery {
  page: number
  pageSize: number
  storeId?: number
  /** With a store: also the works that belong to none. */
  unassigned?: 1
  keyword?: string
  source?: 'ai'
}

export function listAds(query: AdQuery, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/ads', { params: { ...query }, ...options }), pageOf(readAdRecord))
}

/** The body is built by the way of creating that the merchant took. */
export function createAd(ad: object, options?: ApiRequestOptions) {
  return apiClient.post<Ad>('/ads', ad, options)
}

export function getAd(id: number, options?: ApiRequestOptions) {
  return apiClient.get<Ad>(path`/ads/${id}`, options)
}

export function updateAd(id: number, ad: object) {
  return apiClient.put(path`/ads/${id}`, ad)
}

/** Moves the work to the recycle bin. Refused with "ad_in_use" and its `AdReferences` while a display needs it. */
export function deleteAd(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/ads/${id}`, options)
}

/** The tasks and reviews that use a work. */
export interface AdReferences {
  name?: string
  inUse?: boolean
  schedules?: { scheduleId: number; name: string; deviceName: string; deviceId: number }[]
  reviews?: { reviewId: number; name: string; deviceIds: number[] }[]
  /** An older form of `schedules`. */
  deviceIds?: number[]
}

export function getAdReferences(id: number) {
  return apiClient.get<AdReferences>(path`/ads/${id}/references`, silent)
}

export function listTrashedAds(query: Pick<AdQuery, 'page' | 'pageSize' | 'storeId'>) {
  return readAnswer(apiClient.get('/ads/trash', { ...silent, params: { ...query } }), pageOf(readAdRecord))
}

export function restoreAd(id: number) {
  return apiClient.post(path`/ads/${id}/restore`, undefined, silent)
}

export interface AdVersions {
  list: Ad[]
  latestId?: number
}

export function listAdVersions(id: number) {
  return apiClient.get<AdVersions>(path`/ads/${id}/versions`, silent)
}

/** Makes an earlier version the newest one. */
export function createAdVersion(id: number, body: object = {}, options?: ApiRequestOptions) {
  return apiClient.post(path`/ads/${id}/versions`, body, options)
}

/** Refused with "edit_conflict" when somebody else was faster. */
export function updateAdInfo(id: number, info: { name: string; expectedEditVersion?: number }) {
  return apiClient.put<Partial<Ad>>(path`/ads/${id}/info`, info, silent)
}

export function updateAdStatus(id: number, status: 'offline') {
  return apiClient.put(path`/ads/${id}/status`, { status }, silent)
}

/** T is the shape of what a display can play. */
export function getAdPlayableMedia<T>(id: number) {
  return apiClient.get<T>(path`/ads/${id}/playable-media`, silent)
}
