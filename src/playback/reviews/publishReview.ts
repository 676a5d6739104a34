import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord, hasId, isRecord, readAsIs, readEach } from '@/core/records'
import type { ReviewItem } from '../works/playlist'

/** A change to what displays play that waits until somebody has looked at its content. */
export interface PublishReview {
  id: number
  /** Goes back unchanged with every action. */
  version: string | number
  name: string
  kind: ReviewKind
  /** With the kind "insert": "swap" when a work takes the place of another. */
  mode?: string
  state: ReviewState
  timing: ReviewTiming
  coverUrl?: string
  /** In playing order. */
  items: readonly ReviewItem[]
  devices: readonly ReviewDevice[]
  /** What the merchant may do now. */
  actions: Readonly<Record<'appeal' | 'replace' | 'remove' | 'restore', boolean>>
  rejectReason?: string
  appealReason?: string
  /** The change that the approved submission became. */
  operationId?: string
  events: readonly ReviewEvent[]
  createdAt: string
  updatedAt: string
}

export type ReviewKind = 'task' | 'insert' | 'publish' | 'batch' | (string & {})

export type ReviewState =
  'screening' | 'manual' | 'appealing' | 'rejected' | 'deleted' | 'approved' | (string & {})

export interface ReviewTiming {
  /** In the phone's own time: "2026-12-23 15:00:00". */
  startTime: string
  /** As soon as it is approved. */
  startNow: boolean
  /** After the display's other tasks. */
  queue: boolean
  /** Until somebody stops it. */
  openEnded: boolean
  durationMinutes: number
}

export interface ReviewDevice {
  id: number
  /** Empty when the display has left the account. */
  name: string
  storeName?: string
}

export interface ReviewEvent {
  action: 'submit' | 'route_manual' | 'approve' | 'reject' | 'appeal' | 'remove' | 'restore' | (string & {})
  at: string
  reason?: string
}

export interface PublishReviewList {
  list: readonly PublishReview[]
  /** There are more than these. */
  truncated: boolean
}

export function readPublishReview(value: unknown): PublishReview | null {
  if (!hasId(value)) return null
  const review = value as PublishReview
  if (typeof review.state !== 'string') return null
  const { appeal, replace, remove, restore } = asRecord(review.actions)
  return {
    ...review,
    timing: { ...NO_TIMING, ...asRecord(review.timing) },
    items: readEach(review.items, readAsIs<ReviewItem>),
    devices: readEach(review.devices, (device) => (hasId(device) ? (device as ReviewDevice) : null)),
    actions: {
      appeal: appeal === true,
      replace: replace === true,
      remove: remove === true,
      restore: restore === true,
    },
    events: readEach(review.events, readAsIs<ReviewEvent>),
  }
}

const NO_TIMING: ReviewTiming = {
  startTime: '',
  startNow: false,
  queue: false,
  openEnded: false,
  durationMinutes: 0,
}

function readList(value: unknown): PublishReviewList | null {
  if (!isRecord(value)) return null
  return { list: readEach(value.list, readPublishReview), truncated: value.truncated === true }
}

const silent = { silent: true }

export function listPublishReviews(query: { deviceId?: number; scope: 'active' | 'history' }) {
  return readAnswer(apiClient.get('/publish-reviews', { ...silent, params: { ...query } }), readList)
}

export function getPublishReview(id: number) {
  return readAnswer(apiClient.get(path`/publish-reviews/${id}`, silent), readPublishReview)
}

type Version = PublishReview['version']

export function appealPublishReview(id: number, body: { version: Version; reason: string }) {
  return readAnswer(apiClient.post(path`/publish-reviews/${id}/appeal`, body, silent), readPublishReview)
}

export function removePublishReview(id: number, version: Version) {
  return readAnswer(
    apiClient.post(path`/publish-reviews/${id}/remove`, { version }, silent),
    readPublishReview,
  )
}

export function restorePublishReview(id: number, version: Version) {
  return readAnswer(
    apiClient.post(path`/publish-reviews/${id}/restore`, { version }, silent),
    readPublishReview,
  )
}
