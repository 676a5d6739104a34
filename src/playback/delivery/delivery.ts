import { isRecord, readAsIs, readEach } from '@/core/records'

/** How far a task got on its way to the display, as the service last heard. Times are ISO 8601 texts. */
export interface Delivery {
  state?: 'pending_dispatch' | 'dispatching' | 'played' | 'recovering' | (string & {})
  /** Why it is recovering; any other value means that the receipt is overdue. */
  reason?: 'device_failed' | 'device_stopped' | 'device_offline' | (string & {})
  /** With the reason "device_failed". */
  failureReason?: string
  /** "reported" when the display tells its stages; otherwise they mean nothing. */
  deviceStages?: string
  stage?: string
  stages?: readonly DeliveryReceipt[]
  /** The player has this task on screen, with what it plays by now. */
  playing?: boolean
  /** The same with what it played before its last change. The reader tells these apart, not the service. */
  playingEarlier?: boolean
  /** What the player reported last: an item of the task, from 1, and its asset; when it named them. */
  lastPlaying?: { itemIndex?: number; assetId?: number; at?: string }
  /** Of any version of the task. */
  lastPlaybackAt?: string
  /** Of the current version. */
  versionPlaybackAt?: string
  acceptedAt?: string
  /** When it joins the display's playlist, one hour before its start. */
  listedAt?: string
  dispatchedAt?: string
  /** Whether `dispatchedAt` was recorded or follows from the schedule. */
  dispatchRecorded?: boolean
  taskVersion?: number
  appliedVersion?: number
  appliedAt?: string
  lastEventAt?: string
  ended?: boolean
  endReason?: string
  endedAt?: string
  /** A stop was sent and the display has not confirmed it. */
  stopPending?: boolean
  stopConfirmedAt?: string
  /** The timed insert that this task gives way to; 0 for none. */
  suspendedById?: number
  retryable?: boolean
  attemptId?: string | number
  deviceOnline?: boolean
}

export interface DeliveryReceipt {
  type: string
  at?: string
  recordedAt?: string
  reason?: string
}

export function readDelivery(value: unknown): Delivery | null {
  if (!isRecord(value)) return null
  const delivery: Delivery = {
    ...value,
    ...(value.stages ? { stages: readEach(value.stages, readAsIs<DeliveryReceipt>) } : {}),
  }
  if (!playsEarlierVersion(delivery)) return delivery
  return { ...delivery, playing: false, playingEarlier: delivery.playing, lastPlaying: undefined }
}

/** The task has new content, and the display goes on with what it had until it has taken that over. */
export function playsEarlierVersion(delivery: Delivery | null): boolean {
  const { ended, deviceStages, appliedVersion = 0, taskVersion = 0 } = delivery ?? {}
  return !ended && deviceStages === 'reported' && appliedVersion > 0 && appliedVersion < taskVersion
}

export function deliveryOf<T>(owner: { delivery?: T | null } | null | undefined): T | undefined {
  return owner?.delivery ?? undefined
}

/** The display has shown what the task plays by now. */
export function hasPlayed(delivery: Delivery): boolean {
  const { state, lastPlaybackAt, versionPlaybackAt, lastPlaying } = delivery
  if (playsEarlierVersion(delivery)) return false
  return state === 'played' || Boolean(lastPlaybackAt || versionPlaybackAt || lastPlaying)
}

/** The service has sent it again since that attempt, or need not. */
export function isSentAgain(
  delivery: Pick<Delivery, 'retryable' | 'attemptId'> | null | undefined,
  attemptId: Delivery['attemptId'],
): boolean {
  return !delivery?.retryable || delivery.attemptId !== attemptId
}

interface TaskTimes {
  delivery?: Delivery | null
  endedAt?: string
  updatedAt?: string
  endTime?: string
}

export function taskEndedAt(task: TaskTimes): string {
  return task.delivery?.endedAt || task.endedAt || task.updatedAt || task.endTime || ''
}
