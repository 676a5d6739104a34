import { formatPaddedMoment, type TimeValue } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { deliveryBadge, historyEndBadge } from '@/playback/delivery/deliveryTexts'
import { reviewStateLabel } from '@/playback/reviews/reviewTexts'
import { summarizeSchedules } from '@/playback/schedule/playing'
import { isOpenEndTime, type Schedule } from '@/playback/schedule/schedule'
import type { OverviewRepresentative } from '@/playback/schedule/scheduleOverview'
import { mediaOfSchedule } from '@/playback/works/playedMedia'
import type { Tone } from '@/ui/tone'

export const STORE_TASK_MEDIA_MAX = 3

/** The one task or review that stands for a display, ready to be shown. */
export interface StoreTaskView {
  kind: 'current' | 'pending' | 'reviewing' | 'history'
  scheduleId?: number
  reviewId?: number
  name: string
  badge: { label: string; tone: Tone }
  /** Empty for none. */
  time: string
  media: readonly StoreTaskMedium[]
  /** How many media the task has, where that is known. */
  total?: number
  /** The display reports that it shows this now. */
  isPlaying?: boolean
}

export interface StoreTaskMedium {
  url: string
  type: 'image' | 'video'
}

/** Ready without a view: the display has no task to show. */
export type StoreTaskState =
  { state: 'loading' | 'failed'; view?: undefined } | { state: 'ready'; view: StoreTaskView | null }

interface ViewOptions {
  /** Whether what the display reports may be true now. */
  live?: boolean
}

export function storeTaskRangeText(start?: string, end?: string): string {
  if (!start) return ''
  const times = { start: formatPaddedMoment(start), end: formatPaddedMoment(end) }
  return t(!end || isOpenEndTime(end) ? 'dev.storeTask.rangeOpen' : 'dev.storeTask.range', times)
}

export function storeTaskStartsText(time: TimeValue): string {
  return time ? t('dev.storeTask.starts', { time: formatPaddedMoment(time) }) : ''
}

export function storeTaskStatusBadge(isCurrent: boolean): StoreTaskView['badge'] {
  return isCurrent
    ? { label: t('dev.statusRunning'), tone: 'brand' }
    : { label: t('dev.statusUpcoming'), tone: 'neutral' }
}

export function storeTaskKindKey(kind: StoreTaskView['kind']): string {
  switch (kind) {
    case 'current':
      return 'dev.storeTask.current'
    case 'history':
      return 'dev.storeTask.history'
    case 'pending':
    case 'reviewing':
      return 'dev.storeTask.pending'
  }
}

/** From the service's overview of all displays. */
export function storeTaskViewFromOverview(
  task: OverviewRepresentative | null | undefined,
  { live = true }: ViewOptions = {},
): StoreTaskView | null {
  if (!task) return null
  const isReview = task.kind === 'review'
  const common = {
    scheduleId: task.kind === 'task' ? task.scheduleId : undefined,
    reviewId: isReview ? task.reviewId : undefined,
    name: task.name ?? '',
    media: (task.media ?? [])
      .slice(0, STORE_TASK_MEDIA_MAX)
      .filter(({ url }) => url)
      .map(({ url, type }): StoreTaskMedium => ({ url, type: type === 'video' ? 'video' : 'image' })),
    total: Number.isFinite(task.mediaCount) ? task.mediaCount : undefined,
  }
  if (task.group === 'history') {
    const reviewState = task.reviewState ?? ''
    const reviewBadge = {
      label: reviewState && reviewStateLabel(reviewState),
      tone: reviewState === 'rejected' ? ('danger' as const) : ('neutral' as const),
    }
    return {
      ...common,
      kind: 'history',
      badge: isReview ? reviewBadge : historyEndBadge(task),
      time: task.endedAt ? t('dev.storeTask.ended', { time: formatPaddedMoment(task.endedAt) }) : '',
    }
  }
  if (task.group === 'reviewing') {
    const onApproval = task.queue ? 'sched.reviewQueue' : 'sched.reviewStartNow'
    return {
      ...common,
      kind: 'reviewing',
      badge: { label: t('sched.repReviewing'), tone: 'warning' },
      time: storeTaskStartsText(task.startTime) || t(onApproval),
    }
  }
  const isCurrent = task.group === 'current'
  return {
    ...common,
    kind: isCurrent ? 'current' : 'pending',
    isPlaying: live && task.delivery?.playing === true && !task.delivery.ended,
    badge: deliveryBadge(task, { live }) ?? storeTaskStatusBadge(isCurrent),
    time: isCurrent ? storeTaskRangeText(task.startTime, task.endTime) : storeTaskStartsText(task.startTime),
  }
}

/** From the display's own tasks, for a service without an overview. */
export function storeTaskViewFromSchedules(
  schedules: readonly Schedule[],
  now: Date,
  { live = true }: ViewOptions = {},
): StoreTaskView | null {
  const onScreen = live && schedules.find(({ delivery }) => delivery?.playing && !delivery.ended)
  const summary = summarizeSchedules(schedules, now)
  const task = onScreen || summary.schedule
  if (!task) return null

  const { id, ad, startTime, endTime } = task
  const isCurrent = !!onScreen || summary.kind === 'current'
  const [first = ad?.coverUrl && { url: ad.coverUrl, type: 'image' as const }] = mediaOfSchedule(task)
  return {
    kind: isCurrent ? 'current' : 'pending',
    scheduleId: id,
    name: ad?.name ?? '',
    badge: deliveryBadge(task, { live }) ?? storeTaskStatusBadge(isCurrent),
    time: isCurrent
      ? storeTaskRangeText(startTime, endTime)
      : storeTaskStartsText(summary.startsAt ?? startTime),
    media: first ? [{ url: first.url, type: first.type }] : [],
    isPlaying: !!onScreen,
  }
}
