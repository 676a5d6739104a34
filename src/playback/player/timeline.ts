import { clampImageSeconds, type PlaylistItem } from '../works/playlist'
import type { PlaylistPlace } from '../works/positions'

/** Seconds of each entry with all its repeats; undefined while nobody knows. */
export type Durations = readonly (number | undefined)[]

/** Films tell their length when they load. */
export function knownDurations(items: readonly PlaylistItem[]): (number | undefined)[] {
  return items.map((item) =>
    item.mediaType === 'image' ? clampImageSeconds(item.durationSeconds) : undefined,
  )
}

export function repeatsOf(item: PlaylistItem): number {
  return item.mediaType === 'video' ? Math.max(1, Math.trunc(item.repeat) || 1) : 1
}

/** A film may also tell 0, Infinity or no number at all. */
export const isLength = (seconds: number | undefined): seconds is number =>
  seconds !== undefined && seconds > 0 && seconds < Infinity

const areKnown = (durations: Durations): durations is readonly number[] =>
  durations.length > 0 && durations.every(isLength)

const sum = (seconds: readonly number[]) => seconds.reduce((total, one) => total + one, 0)

/** The whole loop as one stretch of time. */
export function timelineOf(durations: Durations, index: PlaylistPlace, elapsed: number) {
  if (!areKnown(durations)) return { ready: false, total: 0, elapsed: 0 }
  const total = sum(durations)
  return { ready: true, total, elapsed: Math.min(total, sum(durations.slice(0, index)) + elapsed) }
}

export interface Moment {
  index: PlaylistPlace
  /** Seconds into that entry. */
  elapsed: number
}

/** The entry that plays at a moment of the loop. */
export function locate(durations: Durations, position: number): Moment | null {
  if (!areKnown(durations)) return null
  let left = Math.min(sum(durations), Math.max(0, position || 0))
  const last = durations.length - 1
  for (const [index, seconds] of durations.entries()) {
    if (left < seconds || index === last) return { index: index as PlaylistPlace, elapsed: left }
    left -= seconds
  }
  return null
}

/** Which play of a film a moment of its entry falls into, and where in that play. */
export function playAt(elapsed: number, playLength: number, repeats: number): { play: number; time: number } {
  const play = Math.min(repeats - 1, Math.floor(elapsed / playLength))
  return { play, time: Math.min(playLength, elapsed - play * playLength) }
}

/** Minutes and seconds: "01:05". Hours are no unit of an ad. */
export function clockText(seconds: number): string {
  const whole = Math.floor(seconds)
  return [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, '0')).join(':')
}
