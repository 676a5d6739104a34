import type { AdPlayback, AdPlaybackTask, AdScheduleEntry } from '@/ads/adPlayback'
import type { AdReferences } from '@/core/api/ads'
import { DAY, isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { deliveryOf, endedTasksOf, endOf, endText, tasksOf, workOf } from '../displays/playback'
import type { Display, PlaybackTask } from '../displays/records'
import { reviewOf } from '../reviews/reviews'
import type { Ad } from './records'

const RECENT_DAYS = 30
const OPEN_REVIEWS = ['screening', 'manual', 'appealing']

interface Use {
  display: Display
  task: PlaybackTask
  /** The versions that it plays, of this work and of others. */
  adIds: number[]
}

export const versionsOf = ({ state }: World, { workId }: Ad): Ad[] =>
  state.ads.filter((ad) => ad.workId === workId)

/** A task of several works plays a copy, which names them. */
function adIdsOf({ state }: World, { adId }: PlaybackTask): number[] {
  const entries = state.ads.find(({ id }) => id === adId)?.entries
  return entries ? entries.map(({ workId }) => workId) : [adId]
}

function usesOf(
  world: World,
  accountId: number,
  versions: readonly Ad[],
  tasks: typeof tasksOfDisplay,
): Use[] {
  const ids = versions.map(({ id }) => id)
  return world.state.displays
    .filter((display) => display.accountId === accountId)
    .flatMap((display) =>
      tasks(world, display).map((task) => ({ display, task, adIds: adIdsOf(world, task) })),
    )
    .filter(({ adIds }) => adIds.some((id) => ids.includes(id)))
}

const tasksOfDisplay = (world: World, { id }: Display) => tasksOf(world, id)

/** The tasks that play or will play some versions of a work. */
export const liveUsesOf = (world: World, { accountId }: Ad, versions: readonly Ad[]): Use[] =>
  usesOf(world, accountId, versions, tasksOfDisplay)

/** Those that did, the latest first. */
function endedUsesOf(world: World, { accountId }: Ad, versions: readonly Ad[]) {
  return usesOf(world, accountId, versions, endedTasksOf)
    .map((use) => ({ ...use, endedAt: endOf(world, use.task) ?? 0 }))
    .sort((a, b) => b.endedAt - a.endedAt)
}

/** A daily task has, also between two of its days. */
const hasStarted = (world: World, { id }: PlaybackTask) =>
  world.state.playbackTasks.some((task) => task.id === id && task.startTime <= now(world))

function playbackTaskOf(
  world: World,
  versions: readonly Ad[],
  { display, task, adIds }: Use,
): AdPlaybackTask {
  const delivery = deliveryOf(world, display, task)
  const isVersion = (adId: number) => versions.some(({ id }) => id === adId)
  return {
    scheduleId: task.id,
    deviceId: display.id,
    deviceName: display.name,
    placement: display.placement,
    storeName: world.state.stores.find(({ id }) => id === display.storeId)?.name ?? '',
    taskName: workOf(world, task)?.name ?? '',
    direct: adIds.every(isVersion),
    started: hasStarted(world, task),
    adId: adIds.findLast(isVersion) ?? task.adId,
    startTime: isoTime(task.startTime),
    endTime: endText(task.endTime),
    onScreen: delivery.playing === true,
    delivery,
  }
}

/** Where this version of a work and those before it play. */
export function playbackOf(world: World, ad: Ad): AdPlayback {
  const versions = versionsOf(world, ad).filter(({ versionNo }) => versionNo <= ad.versionNo)
  const show = (use: Use) => playbackTaskOf(world, versions, use)
  const live = liveUsesOf(world, ad, versions)
    .map(show)
    .sort((a, b) => Number(b.onScreen) - Number(a.onScreen))
  const ended = endedUsesOf(world, ad, versions)
  const primary = live[0] ?? ended.slice(0, 1).map(show)[0]
  const recent = ended.filter(({ endedAt }) => endedAt > now(world) - RECENT_DAYS * DAY)
  return {
    state: live.length > 1 ? 'multiple' : live.length ? 'active' : primary ? 'ended' : 'none',
    activeTasks: live.length,
    deviceCount: new Set(live.map(({ deviceId }) => deviceId)).size,
    onScreen: primary?.onScreen ?? false,
    primary: primary?.delivery,
    tasks: [...live, ...recent.map(show)],
  }
}

/** The tasks of all versions, as the service told of them before it summed up. */
export function schedulesOf(world: World, ad: Ad): AdScheduleEntry[] {
  const versions = versionsOf(world, ad)
  const show =
    (statusOf: (task: PlaybackTask) => string) =>
    ({ task, display }: Use): AdScheduleEntry => ({
      id: task.id,
      deviceId: display.id,
      status: statusOf(task),
      device: { name: display.name, status: display.offlineSince === null ? 'online' : 'offline' },
      startTime: isoTime(task.startTime),
      endTime: endText(task.endTime),
      loopMode: 'loop',
      playCount: 0,
      maxPlayCount: 0,
    })
  return [
    ...liveUsesOf(world, ad, versions).map(
      show(({ startTime }) => (startTime <= now(world) ? 'active' : 'pending')),
    ),
    ...endedUsesOf(world, ad, versions).map(show(({ endReason }) => (endReason ? 'cancelled' : 'expired'))),
  ]
}

/** Whatever needs some version of a work. Nobody deletes it before that is settled. */
export function referencesOf(world: World, ad: Ad): Required<Omit<AdReferences, 'deviceIds'>> {
  const versions = versionsOf(world, ad)
  const schedules = liveUsesOf(world, ad, versions).map(({ task, display }) => ({
    scheduleId: task.id,
    name: workOf(world, task)?.name ?? '',
    deviceId: display.id,
    deviceName: display.name,
  }))
  const reviews = world.state.publishReviews
    .filter(({ adIds }) => versions.some(({ id }) => adIds.includes(id)))
    .map((review) => ({ ...reviewOf(world, review), deviceIds: review.displayIds }))
    .filter(({ state }) => OPEN_REVIEWS.includes(state))
    .map(({ id, name, deviceIds }) => ({ reviewId: id, name, deviceIds }))
  return { name: ad.name, inUse: schedules.length + reviews.length > 0, schedules, reviews }
}
