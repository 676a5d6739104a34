import type { AdAsset } from '@/core/api/adRecord'
import type { DeviceScheduleSummary } from '@/playback/api'
import { readTime, type Schedule } from '@/playback/schedule/schedule'

/** What the service says about the display that the home page shows. */
export interface CurrentAdView {
  /** A task is in force now, none is but one will be at `startsAt`, or nothing is planned. */
  kind: 'current' | 'next' | 'none'
  schedule: Schedule | null
  startsAt: Date | null
  activeCount: number
}

export interface HomeDeviceSummary {
  deviceId: number
  view: CurrentAdView
  /** Minutes east of UTC of the time zone in which the service reads task times. */
  utcOffsetMinutes: number
}

/** What a display last reported on its screen. */
export interface PlayingReport {
  schedule: Schedule
  /** Null when the report names none of the ad's assets. */
  asset: AdAsset | null
  /** As the service sent it. */
  at: string
}

export const NOTHING_PLANNED: CurrentAdView = Object.freeze({
  kind: 'none',
  schedule: null,
  startsAt: null,
  activeCount: 0,
})

export function summaryOfDevice(deviceId: number, summary: DeviceScheduleSummary): HomeDeviceSummary {
  const startsAt = readTime(summary.startsAt)
  return {
    deviceId,
    view: { ...summary, startsAt: Number.isNaN(startsAt) ? null : new Date(startsAt) },
    utcOffsetMinutes: summary.utcOffsetMinutes,
  }
}

/** The task that was in force has ended since, or the one that was to come has begun. */
export function hasPassed({ kind, schedule, startsAt }: CurrentAdView, now: number): boolean {
  if (kind === 'current') return readTime(schedule?.endTime) <= now
  return startsAt !== null && startsAt.getTime() <= now
}

/** Whether new content is still on its way to the display; null when the tasks do not tell. */
export function hasPendingDelivery(schedules: readonly Schedule[]): boolean | null {
  const deliveries = schedules.flatMap(({ delivery }) => delivery ?? [])
  if (schedules.length && !deliveries.length) return null
  return deliveries.some(({ state, ended }) => !ended && (state === 'dispatching' || state === 'recovering'))
}

/** The newest report of what is on screen; of equally new ones the first in the list. */
export function findPlayingSchedule(schedules: readonly Schedule[]): PlayingReport | null {
  let newest: PlayingReport | null = null
  for (const schedule of schedules) {
    const { ad, delivery } = schedule
    const report = delivery?.lastPlaying
    const isOnScreen =
      delivery?.deviceStages === 'reported' &&
      delivery.playing === true &&
      !delivery.ended &&
      !delivery.suspendedById
    if (!ad || !report?.at || !isOnScreen) continue
    const at = readTime(report.at)
    if (Number.isNaN(at) || (newest && at <= readTime(newest.at))) continue
    const asset = ad.assets?.find(({ id }) => id === Number(report.assetId)) ?? null
    newest = { schedule, asset, at: report.at }
  }
  return newest
}
