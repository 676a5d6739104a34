import type { Device } from '@/core/api/devices'
import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { hasId, isRecord, readEach } from '@/core/records'
import { readDelivery, type Delivery } from '../delivery/delivery'

/** What all displays of a merchant play, one line for each. */
export interface ScheduleOverview {
  /** In the service's order. */
  devices: readonly OverviewDevice[]
  /** There are more displays than these. */
  truncated: boolean
  /** The most displays that it lists. */
  limit: number
  /** Minutes east of UTC of the time zone in which the service reads task times. */
  utcOffsetMinutes: number
}

export interface OverviewDevice extends Pick<
  Device,
  'id' | 'name' | 'uniqueCode' | 'status' | 'orientation' | 'screenResolution'
> {
  storeId: number
  storeName: string
  category: 'scheduled' | 'history' | 'empty' | (string & {})
  representative?: OverviewRepresentative | null
  /** Tasks that have not begun and changes that are held for review. Older services do not count them. */
  pendingCount?: number
}

/** The task or review that stands for a display. Times are ISO 8601 texts. */
export interface OverviewRepresentative {
  group: 'current' | 'upcoming' | 'reviewing' | 'history' | (string & {})
  /** Anything but "review" is a task. */
  kind: 'task' | 'review' | (string & {})
  scheduleId?: number
  reviewId?: number
  name?: string
  /** A review without one starts once it is approved. */
  startTime?: string
  endTime?: string
  /** A review without a start: it waits for the display's other tasks. */
  queue?: boolean
  /** With the group "history": how the review ended. */
  reviewState?: string
  /** With the group "history": why the task ended. */
  endReason?: string
  endedAt?: string
  /** One for each picture and film. */
  media?: readonly { type: 'image' | 'video' | (string & {}); url: string }[]
  /** How many there are in all. */
  mediaCount?: number
  delivery?: Delivery | null
}

export function readScheduleOverview(value: unknown): ScheduleOverview | null {
  if (!isRecord(value)) return null
  return {
    devices: readEach(value.devices, readDevice),
    truncated: value.truncated === true,
    limit: Number(value.limit) || 0,
    utcOffsetMinutes: Number(value.utcOffsetMinutes) || 0,
  }
}

function readDevice(value: unknown): OverviewDevice | null {
  if (!hasId(value)) return null
  const device = value as OverviewDevice
  const { representative: task } = device
  return { ...device, representative: task && { ...task, delivery: readDelivery(task.delivery) } }
}

export function getScheduleOverview(params: Readonly<Record<string, string | number>> = {}) {
  return readAnswer(apiClient.get('/schedule-overview', { silent: true, params }), readScheduleOverview)
}
