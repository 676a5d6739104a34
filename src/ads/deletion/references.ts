import type { RouteLocationRaw } from 'vue-router'
import { getAdReferences, type AdReferences, type ReviewReference, type TaskReference } from '@/core/api/ads'
import { isHttpNotFound } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { t } from '@/core/messages/catalog'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import { isPendingOrActive, isScheduleExhausted } from '@/playback/schedule/playing'
import { readSchedules, readTime } from '@/playback/schedule/schedule'
import { readAd } from '../readAd'

/** A task or a review that needs an ad, and the way to it. */
export interface AdReferenceLink {
  key: string
  name: string
  /** A second line; empty for none. */
  detail: string
  to: RouteLocationRaw
}

export interface AdReferenceCheck {
  /** Of the ad. */
  name: string
  /** May be true without a link: the service need not say what uses it. */
  inUse: boolean
  links: AdReferenceLink[]
}

const taskLink = (task: TaskReference): AdReferenceLink => ({
  key: `schedule-${task.scheduleId}`,
  name: task.name ?? '',
  detail: task.deviceName ?? '',
  to: path`/devices/${task.deviceId}/tasks/${task.scheduleId}`,
})

const reviewLink = ({ reviewId, name }: ReviewReference): AdReferenceLink => ({
  key: `review-${reviewId}`,
  name: name ?? '',
  detail: t('pr.refDetail'),
  to: path`/publish-reviews/${reviewId}`,
})

const deviceLink = (id: number): AdReferenceLink => ({
  key: `device-${id}`,
  name: t('adDetail.deviceFallback', { id }),
  detail: '',
  to: deviceTasksRoute(id),
})

/** Tasks first, then reviews. An older service names the displays alone. */
export function adReferenceLinks(references: AdReferences | null): AdReferenceLink[] {
  const { schedules, reviews = [], deviceIds = [] } = references ?? {}
  return schedules ? [...schedules.map(taskLink), ...reviews.map(reviewLink)] : deviceIds.map(deviceLink)
}

/** From a service that does not say what uses an ad. It knows the ad's tasks, and not its reviews. */
async function referencesOfTasks(adId: number, now: number): Promise<AdReferenceCheck> {
  const ad = await readAd(adId, { silent: true })
  const links = readSchedules(ad.schedules)
    .filter((task) => isPendingOrActive(task) && !isScheduleExhausted(task))
    // One whose end nobody can read may still play.
    .filter(({ endTime }) => !(readTime(endTime) <= now))
    .map(({ id, deviceId = 0, device }) =>
      taskLink({ scheduleId: id, deviceId, name: ad.name, deviceName: device?.name }),
    )
  return { name: ad.name, inUse: links.length > 0, links }
}

/** Whatever needs an ad must be settled before the ad is deleted. */
export async function checkAdReferences(adId: number, now = Date.now()): Promise<AdReferenceCheck> {
  try {
    const { data } = await getAdReferences(adId)
    const links = adReferenceLinks(data)
    return { name: data.name ?? '', inUse: data.inUse === true || links.length > 0, links }
  } catch (error) {
    if (isHttpNotFound(error)) return referencesOfTasks(adId, now)
    throw error
  }
}
