import { adInStore } from '../ads/copies'
import { keptAds, ownAd } from '../ads/kept'
import { playableMediaOf } from '../ads/playableMedia'
import type { Ad, TaskEntry } from '../ads/records'
import { refuse, type Call } from '../core/answers'
import { nextId, now, type World } from '../core/world'
import { deliveryOf, workOf } from '../displays/playback'
import type { Display, PlaybackTask } from '../displays/records'
import type { HeldChange } from './records'
import type { ChosenItem } from './taskChecks'

/** A work in a task, with what the merchant chose for its pictures and films. */
export interface ChosenWork {
  ad: Ad
  imageSeconds: number
  videoPlays: number
  media: ReturnType<typeof playableMediaOf>
}

export function worksOf(c: Call, items: readonly ChosenItem[]): ChosenWork[] {
  const works = items.map(({ adId, ...chosen }) => {
    const ad = ownAd(c, adId)
    return { ...chosen, ad, media: playableMediaOf(c.get('world'), ad) }
  })
  const isPlayable = works.length > 0 && works.every(({ media }) => media.length > 0)
  return isPlayable ? works : refuse(400, 'invalidRequest', { field: 'items' })
}

/** The works of a held change; null when one of them has been deleted meanwhile. */
export function heldWorks(world: World, { works }: HeldChange): ChosenWork[] | null {
  const found = works.flatMap(({ adId, ...chosen }) => {
    const ad = keptAds(world.state).find(({ id }) => id === adId)
    return ad ? [{ ...chosen, ad, media: playableMediaOf(world, ad) }] : []
  })
  return found.length === works.length ? found : null
}

/** The works as a display plays them, which takes those of its own store. */
export const worksOn = (world: World, { storeId }: Display, works: readonly ChosenWork[]): ChosenWork[] =>
  works.map((work) => ({ ...work, ad: adInStore(world, work.ad, storeId) }))

/** What they play, in order. */
export function entriesOf(world: World, works: readonly ChosenWork[]): TaskEntry[] {
  const groups = new Map(works.map(({ media }) => [media, String(nextId(world))]))
  return works.flatMap(({ ad, imageSeconds, videoPlays, media }) =>
    media.flatMap(({ type, url, duration }) =>
      Array.from({ length: type === 'video' ? videoPlays : 1 }, () => ({
        id: nextId(world),
        workId: ad.id,
        type,
        url,
        duration: type === 'video' ? duration : imageSeconds,
        ...(media.length > 1 && { group: groups.get(media) }),
      })),
    ),
  )
}

/** What a task plays, in order. */
export function entriesOfTask(world: World, task: PlaybackTask): TaskEntry[] {
  const { adId: workId, imageSeconds = 10 } = task
  const copied = world.state.ads.find(({ id }) => id === workId)?.entries
  if (copied) return [...copied]
  const assets = workOf(world, task)?.assets ?? []
  return assets.map(({ id, type, url, duration }) => ({
    id,
    workId,
    type,
    url,
    duration: duration || imageSeconds,
    ...(assets.length > 1 && { group: String(workId) }),
  }))
}

/** The display takes new content over like a new task, and goes on with what it has until then. */
export function changeContent(world: World, task: PlaybackTask, entries: TaskEntry[]): void {
  const { displays, ads } = world.state
  const ad = ads.find(({ id }) => id === task.adId)
  const display = displays.find(({ id }) => id === task.displayId)
  if (!ad || !display) return
  const { lastPlaybackAt = '' } = deliveryOf(world, display, task)
  const { id: adId } = makeTaskCopy(world, ad, workOf(world, task)?.name ?? '', entries)
  const playedBefore = Date.parse(lastPlaybackAt) || undefined
  Object.assign(task, { adId, version: (task.version ?? 1) + 1, acceptedAt: now(world), playedBefore })
}

/** Several works, or what a merchant changed about one, play as an ad of the task's own. */
export function makeTaskCopy(world: World, like: Ad, name: string, entries: TaskEntry[]): Ad {
  const id = nextId(world)
  const copy: Ad = {
    ...like,
    id,
    workId: id,
    versionNo: 1,
    editVersion: 1,
    requestId: '',
    copyOf: undefined,
    name,
    entries,
    adType: 'task_copy',
    coverUrl: entries.find(({ type }) => type === 'image')?.url ?? like.coverUrl,
    contentData: {},
    templateData: undefined,
    templateId: 0,
    templateKey: '',
    templateRevision: 0,
    createdAt: now(world),
    updatedAt: now(world),
  }
  world.state.ads.push(copy)
  return copy
}
