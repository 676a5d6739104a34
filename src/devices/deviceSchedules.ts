import type { Schedule } from '@/playback/schedule/schedule'

/** What is known of a display's tasks. */
export interface DeviceScheduleState {
  readonly list: readonly Schedule[]
  /** A list has arrived at some time. */
  readonly loaded: boolean
  /** The last read failed; `list` is from the one before. */
  readonly failed: boolean
}

/** By display. */
export type DeviceSchedules = ReadonlyMap<number, DeviceScheduleState>
