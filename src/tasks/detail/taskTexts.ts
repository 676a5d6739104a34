import { formatMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { deliveryOf, taskEndedAt, type Delivery } from '@/playback/delivery/delivery'
import {
  deliveryBadge,
  endReasonText,
  failureReasonText,
  type DeliveryBadge,
} from '@/playback/delivery/deliveryTexts'
import { isOpenEndTime } from '@/playback/schedule/schedule'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import { coverOfMedia } from '@/playback/works/playedMedia'
import { workName } from '@/playback/works/workFace'
import type { KnownTask } from './useTaskDetail'

export function taskName({ task }: TaskDetail): string {
  return task?.ad ? workName(task.ad) : t('dev.unnamedAd')
}

export function taskCover({ task, items = [] }: KnownTask): string {
  return coverOfMedia(items, task.ad?.coverUrl, 'thumb-lg')
}

/** `live` unless the record is too old to say what is on the screen. */
export function taskBadge({ task, group }: KnownTask, live = true): DeliveryBadge {
  const badge = deliveryBadge(task, { live })
  if (badge) return badge
  if (group === 'history') return { label: t('td.endNoReceipt'), tone: 'neutral' }
  return { label: t(group === 'running' ? 'dev.statusRunning' : 'dev.statusUpcoming'), tone: 'brand' }
}

export function taskTimeText({ task }: KnownTask): string {
  const start = t('td.startAt', { time: formatMoment(task.startTime) })
  if (isOpenEndTime(task.endTime)) return start
  return `${start} · ${t('td.endAt', { time: formatMoment(task.endTime) })}`
}

export function taskItemsText({ task, items = [] }: KnownTask): string {
  const n = items.length
  const count = n > 1 ? t('td.itemsLoop', { n }, n) : t('td.itemsSingle')
  return `${count} · ${taskLengthText(task.startTime, task.endTime)}`
}

function taskLengthText(startTime: string, endTime: string): string {
  if (isOpenEndTime(endTime)) return t('td.untilStopped')
  const minutes = Math.max(0, Math.round((Date.parse(endTime) - Date.parse(startTime)) / 60_000)) || 0
  return minutes < 120
    ? t('td.maxMinutes', { n: minutes })
    : t('td.maxHours', { h: Math.floor(minutes / 60), m: minutes % 60 })
}

/** Why and when it ended; empty while it lives. */
export function taskHistoryText({ task, group }: KnownTask): string {
  if (group !== 'history') return ''
  const delivery = deliveryOf(task)
  const reason = endReasonText(delivery?.endReason, delivery)
  return t('td.historyLine', { reason, time: formatMoment(taskEndedAt(task)) })
}

/** Why the display could not take it over; empty when it could. */
export function taskFailureText({ task }: KnownTask): string {
  const delivery = deliveryOf(task)
  if (delivery?.reason === 'device_failed') return failureReasonText(delivery.failureReason)
  return delivery && endedInFailure(delivery)
    ? failureReasonText(
        delivery.failureReason || delivery.stages?.find(({ type }) => type === 'failed')?.reason,
      )
    : ''
}

function endedInFailure({ ended, deviceStages, stage }: Delivery): boolean {
  return ended === true && deviceStages === 'reported' && stage === 'failed'
}

/** How a timed insert and the task that gives way to it go together; null for a task that has to do with none. */
export function insertTexts(detail: KnownTask): { title: string; lines: string[] } | null {
  const { task, group, suspendedBy, resumeAfter } = detail
  if (group === 'history') return null
  if (task.temporary) {
    const next = resumeAfter ? [t('td.resumeNext', { name: workName(resumeAfter) })] : []
    return {
      title: t('td.tempTitle'),
      lines: [t('td.tempDesc'), t('td.resumeRule'), ...next],
    }
  }
  if (!suspendedBy) return null
  const insert = { name: workName(suspendedBy), time: formatMoment(suspendedBy.endTime) }
  return {
    title: t('td.suspendTitle'),
    lines: [t('td.suspendDesc'), t('td.suspendBy', insert), t('td.resumeRule')],
  }
}
