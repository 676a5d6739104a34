import { ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { listDeviceSchedules } from '@/playback/api'
import { readTime, type Schedule } from '@/playback/schedule/schedule'

export function isRunning({ status, startTime }: Schedule, now: number): boolean {
  return status === 'active' || readTime(startTime) <= now
}

/** The display's tasks that can still take works, the earliest first. */
export function useJoinableTasks(deviceId: number) {
  /** Null while they are not there. */
  const list = shallowRef<readonly Schedule[] | null>(null)
  const hasFailed = ref(false)
  const begin = latestWins()

  /** Null unless they came. */
  async function load(): Promise<readonly Schedule[] | null> {
    const isCurrent = begin()
    hasFailed.value = false
    list.value = null
    try {
      const { data } = await listDeviceSchedules(deviceId, { silent: true })
      if (isCurrent()) list.value = joinable(data, Date.now())
    } catch {
      if (isCurrent()) hasFailed.value = true
    }
    return isCurrent() ? list.value : null
  }

  return { list, hasFailed, load }
}

function joinable(tasks: readonly Schedule[], now: number): Schedule[] {
  return tasks
    .filter(({ status, endTime }) => (status === 'pending' || status === 'active') && readTime(endTime) > now)
    .sort((a, b) => readTime(a.startTime) - readTime(b.startTime))
}
