/*
 * Finds the tasks in which each of some works should replace something, and gives the first work
 * that has such tasks on one display. The search runs again when the works change. The display
 * only filters what was found, so choosing another one asks the service nothing.
 */
import { computed, shallowRef, unref, watch, type MaybeRef, type Ref } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import type { AdPlaybackTask } from '../adPlayback'
import { tasksWithEarlier } from '../tasksWithEarlier'

/** The first of these works that should replace something on a display, with the tasks that play that; else null. */
export function useEarlierTasks(works: Readonly<Ref<readonly Ad[]>>, deviceId: MaybeRef<number>) {
  const found = shallowRef<readonly { work: Ad; tasks: readonly AdPlaybackTask[] }[]>([])
  const begin = latestWins()

  async function look(): Promise<void> {
    const isCurrent = begin()
    const all = await Promise.all(
      works.value.map(async (work) => ({ work, tasks: await tasksWithEarlier(work) })),
    )
    // An older search that ends late must not overwrite a newer one; until the new one ends, the
    // former result stands.
    if (isCurrent()) found.value = all
  }
  watch(works, look, { immediate: true })

  return computed(() => {
    const here = found.value.map(({ work, tasks }) => ({
      work,
      tasks: tasks.filter((task) => task.deviceId === unref(deviceId)),
    }))
    return here.find(({ tasks }) => tasks.length > 0) ?? null
  })
}
