import type { Ad } from '@/core/api/adRecord'
import { ratioOrientation } from '@/core/media/orientation'
import { isId } from '@/core/records'
import { currentCreation } from './adContent'
import { currentTasks, outdatedTasks, type AdPlaybackTask } from './adPlayback'
import { readCanvasEditorRecord } from './canvas/canvasRecord'
import { readAd } from './readAd'

/**
 * The tasks in which a work is to replace something instead of joining it: its own earlier version, or the ad that it was
 * made of as a work of its own.
 */
export async function tasksWithEarlier(work: Ad): Promise<AdPlaybackTask[]> {
  const own = currentTasks(work)
  const originId = originOf(work)
  const origin = originId ? await readAd(originId, { silent: true }).catch(() => null) : null
  const isSameShape = origin && ratioOrientation(origin.aspectRatio) === ratioOrientation(work.aspectRatio)
  const ofOrigin = isSameShape ? currentTasks(origin) : []
  const known = new Set(own.map(({ scheduleId }) => scheduleId))
  return [...outdatedTasks(work), ...ofOrigin.filter(({ scheduleId }) => !known.has(scheduleId))]
}

/** One of several that were ordered of an ad, or a single picture of it; 0 for any other. */
function originOf(work: Ad): number {
  const { creativeId, derivedFrom } = currentCreation(work) ?? {}
  // Another shape or medium of the same idea plays beside the first.
  const id = derivedFrom ? 0 : (creativeId ?? readCanvasEditorRecord(work)?.sourceAdId)
  return isId(id) && id !== work.id ? id : 0
}

/** Whether all pictures leave for a work that comes into a task in the place of an ad, and not just one. */
export function replacesAllOf(work: Ad, scheduleId: number, isOffered: boolean): boolean {
  const isVersion = outdatedTasks(work).some((task) => task.scheduleId === scheduleId)
  // By hand, a single picture was taken out and corrected.
  return isVersion || (isOffered && currentCreation(work) !== null)
}
