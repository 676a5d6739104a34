import { readTime, type Schedule } from '@/playback/schedule/schedule'

/** The tasks that can still take works, the earliest first. */
export function joinableTasks(tasks: readonly Schedule[], now: number): Schedule[] {
  return tasks
    .filter(({ status, endTime }) => (status === 'pending' || status === 'active') && readTime(endTime) > now)
    .sort((a, b) => readTime(a.startTime) - readTime(b.startTime))
}

export function isRunning({ status, startTime }: Schedule, now: number): boolean {
  return status === 'active' || readTime(startTime) <= now
}
