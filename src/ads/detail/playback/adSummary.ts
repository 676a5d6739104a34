import type { Ad } from '@/core/api/adRecord'
import { formatDateTime } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { hasPlayed } from '@/playback/delivery/delivery'
import { isPendingOrActive } from '@/playback/schedule/playing'
import { isOpenEndTime, readTime } from '@/playback/schedule/schedule'
import type { Badge } from '@/ui/tone'
import { currentCreation, isCurrentRecord, listGeneratedMedia, uploadedMedia } from '../../adContent'
import {
  adPlayback,
  adSchedules,
  currentTasks,
  outdatedTasks,
  playsOtherVersion,
  type AdPlaybackTask,
  type AdScheduleEntry,
} from '../../adPlayback'
import { adStatusBadge } from '../../adStatus'
import { workStatusLabel } from '../../playbackStatus'

/** The tasks that play a work now or later, of one without a summary. */
export function liveSchedules(work: Ad): AdScheduleEntry[] {
  return adSchedules(work).filter(isPendingOrActive)
}

/** The state of a work: first that of its making, then what it plays, then how far it came. */
export function adBadge(work: Ad): Badge {
  return (work.status === 'draft' && draftBadge(work)) || workStatusLabel(work) || adStatusBadge(work)
}

function draftBadge(work: Ad): Badge | null {
  if (!isCurrentRecord(work)) return null
  if (currentCreation(work)) {
    const { latestGenStatus } = work
    if (latestGenStatus === 'pending' || latestGenStatus === 'processing') {
      return { label: t('ad.generating'), tone: 'warning' }
    }
    if (latestGenStatus === 'failed') return { label: t('ad.generateFail'), tone: 'danger' }
  }
  const hasMedia = listGeneratedMedia(work).length + uploadedMedia(work).length > 0
  const isUsed = (adPlayback(work)?.state ?? 'none') !== 'none'
  return hasMedia && !isUsed ? { label: t('creatorFlow.notPublished'), tone: 'warning' } : null
}

/** How far a newer version has come that is not finished. */
export function draftText(draft: Ad): string {
  return t('adDetail.newerVersion', { state: draftBadge(draft)?.label ?? t('adDetail.statusDraft') })
}

const distinct = (ids: readonly unknown[]) => new Set(ids).size

const SUMMARIES = new Map([
  ['reviewing', 'adDetail.summaryReviewing'],
  ['approved', 'adDetail.summaryApproved'],
  ['expired', 'adDetail.summaryStopped'],
  ['offline', 'adDetail.summaryStopped'],
])

type Use = AdPlaybackTask | AdScheduleEntry

/** Not before its time, and not while the display has yet to take it over. */
function isShown(use: Use): boolean {
  return 'status' in use ? use.status === 'active' : use.onScreen || hasPlayed(use.delivery ?? {})
}

function onScreens(key: string, uses: readonly Use[]): string {
  const n = distinct(uses.map(({ deviceId }) => deviceId))
  return n ? t(key, { n }, n) : ''
}

/** On how many screens a work is, and until when; else what became of it or happens next with it. */
export function adSummary(work: Ad): string {
  const playback = adPlayback(work)
  if (playback?.state === 'ended') return adBadge(work).label
  if (work.status !== 'published' && !playback?.activeTasks) {
    return t(SUMMARIES.get(work.status ?? '') ?? 'adDetail.summaryDraft')
  }
  const outdated = outdatedTasks(work)
  const ofThis = currentTasks(work).filter((task) => !playsOtherVersion(task, work.id))
  const planned: Use[] = [...ofThis, ...liveSchedules(work)]
  const shown = planned.filter(isShown)
  const told = shown.length || outdated.length ? [...shown, ...outdated] : planned
  if (!told.length) {
    const n = playback?.deviceCount
    return n ? t('adDetail.summaryPublished', { n }, n) : t('adDetail.summaryNoSchedule')
  }
  const end = told
    .map(({ endTime }) => endTime)
    .filter(Boolean)
    .sort((a, b) => readTime(a) - readTime(b))
    .at(-1)
  return joined(
    told === planned && onScreens('adDetail.summaryPlanned', planned),
    onScreens('adDetail.summaryPublished', shown),
    onScreens('adDetail.summaryEarlier', outdated),
    end && !isOpenEndTime(end) && t('adDetail.summaryUntil', { date: formatDateTime(end) }),
  )
}

/** The displays that are to show a work and cannot say whether they do. */
export function offlineScreens(work: Ad): number {
  if (adPlayback(work)) {
    const unseen = currentTasks(work).filter(({ delivery }) => !delivery?.deviceOnline)
    return distinct(unseen.map(({ deviceId }) => deviceId))
  }
  const statuses = new Map(
    liveSchedules(work).flatMap(({ deviceId, device }) => (device ? [[deviceId, device.status]] : [])),
  )
  return [...statuses.values()].filter((status) => status !== 'online').length
}
