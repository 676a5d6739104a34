import { shallowRef, watch } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import type { Schedule } from '@/playback/schedule/schedule'
import { getDeviceTask } from '@/playback/schedule/taskDetail'
import { mediaOfSchedule } from '@/playback/works/playedMedia'

/** How the ads of a task are called that plays several, by the ids of their assets. */
export function useItemNames(deviceId: () => number, schedule: () => Schedule | null) {
  const names = shallowRef<ReadonlyMap<number, string>>(new Map())
  const begin = latestWins()
  let known = ''

  // The display is read every few seconds, and the names only when what it plays has changed.
  async function read(task: Schedule | null): Promise<void> {
    const isMixed = task !== null && mediaOfSchedule(task).length > 1
    const subject = isMixed ? JSON.stringify([deviceId(), task.id, task.ad?.id, task.ad?.updatedAt]) : ''
    if (subject === known) return
    const isCurrent = begin()
    names.value = new Map()
    known = ''
    if (!isMixed) return
    const answer = await getDeviceTask(deviceId(), task.id, { silent: true }).catch(() => null)
    if (!answer || !isCurrent()) return
    known = subject
    const items = answer.data.items ?? []
    names.value = new Map(
      items.flatMap(({ assetIds, title = '' }) => assetIds.map((id) => [id, title] as const)),
    )
  }
  watch(schedule, read, { immediate: true })

  return names
}
