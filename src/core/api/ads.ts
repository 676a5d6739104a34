import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { pageOf, readAnswer } from '@/core/http/readAnswer'
import { isId, isRecord, readAsIs, readEach } from '@/core/records'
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
  return readAnswer(apiClient.post('/ads', ad, options), readAdRecord)
}

/** An answer without a work says that there is none. */
export function getAd(id: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/ads/${id}`, options), readAdRecord, 404)
}

export function updateAd(id: number, ad: object, options?: ApiRequestOptions) {
  return apiClient.put(path`/ads/${id}`, ad, options)
}

/** Moves the work to the recycle bin. Refused with "ad_in_use" and its `AdReferences` while a display needs it. */
export function deleteAd(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/ads/${id}`, options)
}

/** The tasks and reviews that use a work. */
export interface AdReferences {
  name?: string
  inUse?: boolean
  schedules?: readonly TaskReference[]
  reviews?: readonly ReviewReference[]
  /** An older form of `schedules`. */
  deviceIds?: readonly number[]
}

export interface TaskReference {
  scheduleId: number
  name?: string
  deviceName?: string
  deviceId: number
}

export interface ReviewReference {
  reviewId: number
  name?: string
  deviceIds?: readonly number[]
}

export function readAdReferences(value: unknown): AdReferences | null {
  if (!isRecord(value)) return null
  const { schedules, reviews, deviceIds } = value
  return {
    ...value,
    schedules: Array.isArray(schedules) ? readEach(schedules, readAsIs<TaskReference>) : undefined,
    reviews: readEach(reviews, readAsIs<ReviewReference>).filter(({ reviewId }) => isId(reviewId)),
    deviceIds: readEach(deviceIds, (id) => (isId(id) ? id : null)),
  }
}

export function getAdReferences(id: number) {
  return readAnswer(apiClient.get(path`/ads/${id}/references`, silent), readAdReferences)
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

function readAdVersions(value: unknown): AdVersions | null {
  if (!isRecord(value)) return null
  const { list, latestId } = value
  return { list: readEach(list, readAdRecord), latestId: isId(latestId) ? latestId : undefined }
}

export function listAdVersions(id: number) {
  return readAnswer(apiClient.get(path`/ads/${id}/versions`, silent), readAdVersions)
}

/** Makes an earlier version the newest one. */
export function createAdVersion(id: number, body: object = {}, options?: ApiRequestOptions) {
  return apiClient.post(path`/ads/${id}/versions`, body, options)
}

/** Refused with "edit_conflict" when somebody else was faster. */
export function updateAdInfo(id: number, info: { name: string; expectedEditVersion?: number }) {
  return apiClient.put(path`/ads/${id}/info`, info, silent)
}

export function updateAdStatus(id: number, status: 'offline') {
  return apiClient.put(path`/ads/${id}/status`, { status }, silent)
}

/** What a display can play of a work; `resolvePlayableMedia` reads it. */
export function getAdPlayableMedia(id: number) {
  return apiClient.get(path`/ads/${id}/playable-media`, silent)
}
