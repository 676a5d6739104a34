import { t } from '@/core/messages/catalog'
import type { PublishReview } from '@/playback/reviews/publishReview'
import { coverOfMedia } from '@/playback/works/playedMedia'

/** The display whose tasks the merchant came from or goes to; 0 for none. */
export function targetDevice(devices: PublishReview['devices'], cameFrom: number): number {
  const target = devices.find(({ id }) => id === cameFrom) ?? devices.find(({ name }) => name) ?? devices[0]
  return target?.id ?? 0
}

export function reviewCover({ coverUrl, items }: Pick<PublishReview, 'coverUrl' | 'items'>): string {
  return coverOfMedia(items, coverUrl, 'thumb-lg')
}

const KINDS = new Map([
  ['publish', 'pr.kindPublish'],
  ['insert', 'pr.kindInsert'],
  ['batch', 'pr.kindBatch'],
])

export function reviewKindText({ kind, mode }: PublishReview): string {
  const isSwap = kind === 'insert' && mode === 'swap'
  return t(isSwap ? 'pr.kindSwap' : (KINDS.get(kind) ?? 'pr.kindTask'))
}

const MEANINGS = new Map([
  ['screening', 'pr.descPending'],
  ['manual', 'pr.descPending'],
  ['appealing', 'pr.descAppealing'],
  ['rejected', 'pr.descRejected'],
  ['deleted', 'pr.descDeleted'],
  ['approved', 'pr.descApproved'],
])

/** What the state means for the merchant's displays. */
export function reviewStateDescription(state: string): string {
  const key = MEANINGS.get(state)
  return key ? t(key) : ''
}

const EVENTS = new Map([
  ['submit', 'pr.evSubmit'],
  ['route_manual', 'pr.evRouteManual'],
  ['approve', 'pr.evApprove'],
  ['reject', 'pr.evReject'],
  ['appeal', 'pr.evAppeal'],
  ['remove', 'pr.evRemove'],
  ['restore', 'pr.evRestore'],
])

export function reviewEventText(action: string): string {
  return t(EVENTS.get(action) ?? 'pr.evOther')
}
