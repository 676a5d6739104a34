import { formatMoment, type TimeValue } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { taskEndedAt } from '@/playback/delivery/delivery'
import { deliveryBadge } from '@/playback/delivery/deliveryTexts'
import type { PublishReview } from '@/playback/reviews/publishReview'
import { reviewItemsSummary, reviewStateLabel, reviewStateTone } from '@/playback/reviews/reviewTexts'
import { isOpenEndTime, type Schedule } from '@/playback/schedule/schedule'
import { coverOfMedia, mediaOfSchedule, scheduleCover } from '@/playback/works/playedMedia'
import { clampImageSeconds } from '@/playback/works/playlist'
import { workName } from '@/playback/works/workFace'
import type { Tone } from '@/ui/tone'
import type { TaskGroupId, TaskViewItem } from './taskGroups'

/** One line of the tasks view. */
export interface TaskRowTexts {
  name: string
  /** What the row opens, in words. */
  label: string
  /** Empty when there is no picture. */
  cover: string
  isFilm: boolean
  badges: readonly { label: string; tone: Tone }[]
  time: string
  /** What it plays. */
  media: string
}

const moment = (time: TimeValue) => formatMoment(time)

export function taskRowTexts(item: TaskViewItem, group: TaskGroupId): TaskRowTexts {
  return item.kind === 'task' ? scheduleRow(item.task, group) : reviewRow(item.review, group)
}

function scheduleRow(task: Schedule, group: TaskGroupId): TaskRowTexts {
  const name = task.ad ? workName(task.ad) : t('dev.unnamedAd')
  const media = mediaOfSchedule(task)
  const isInsert = task.temporary && group !== 'history'
  return {
    name,
    label: t('td.viewDetail', { name }),
    cover: scheduleCover(task, 'thumb-sm'),
    isFilm: media.some(({ type }) => type === 'video'),
    badges: [
      deliveryBadge(task, { live: true }) ?? groupBadge(group),
      ...(isInsert ? [{ label: t('dev.temporaryBadge'), tone: 'neutral' as const }] : []),
    ],
    time: scheduleTime(task, group),
    media: mediaSummaryText(task),
  }
}

function groupBadge(group: TaskGroupId): { label: string; tone: Tone } {
  switch (group) {
    case 'running':
      return { label: t('dev.statusRunning'), tone: 'brand' }
    case 'upcoming':
      return { label: t('dev.statusUpcoming'), tone: 'warning' }
    case 'history':
      return { label: t('td.groupHistory'), tone: 'neutral' }
  }
}

function scheduleTime(task: Schedule, group: TaskGroupId): string {
  if (group === 'history') return t('td.updatedAt', { time: moment(taskEndedAt(task)) })
  const start = moment(task.startTime)
  if (group === 'upcoming') return t('dev.planStart', { time: start })
  return isOpenEndTime(task.endTime)
    ? t('dev.startsFrom', { time: start })
    : `${start}\u00a0– ${moment(task.endTime)}`
}

/** What a task plays, for how long, and in which part of the day. */
export function mediaSummaryText(task: Schedule): string {
  const media = mediaOfSchedule(task).map(({ type, url, duration }) => ({
    type,
    url,
    imageSeconds: clampImageSeconds(duration || task.duration),
  }))
  const unknown = { type: 'image' as const, url: '', imageSeconds: clampImageSeconds(task.duration) }
  const summary = reviewItemsSummary(media.length ? media : [unknown])
  const { dailyStartTime: start, dailyEndTime: end } = task
  return start || end ? `${summary} · \u2066${start || '00:00:00'}–${end || '23:59:59'}\u2069` : summary
}

function reviewRow(review: PublishReview, group: TaskGroupId): TaskRowTexts {
  const { state, items, coverUrl, createdAt, updatedAt } = review
  const name = review.name || t('pr.unnamed')
  const isOver = group === 'history'
  return {
    name,
    label: t('pr.viewDetail', { name }),
    cover: coverOfMedia(items, coverUrl, 'thumb-sm'),
    isFilm: items[0]?.type === 'video',
    badges: [{ label: reviewStateLabel(state), tone: reviewStateTone(state) }],
    time: isOver
      ? t('td.updatedAt', { time: moment(updatedAt) })
      : t('pr.rowSubmitted', { time: moment(createdAt) }),
    media: reviewItemsSummary(items),
  }
}
