import { optimizedImageUrl, videoSnapshotUrl } from '@/core/media/imageUrl'
import { deliveryOf, taskEndedAt, type Delivery } from '@/playback/delivery/delivery'
import type { Translate } from '@/core/messages/catalog'
import {
  deliveryBadge,
  endReasonText,
  failureReasonText,
  type DeliveryBadge,
} from '@/playback/delivery/deliveryTexts'
import { isOpenEndTime } from '@/playback/schedule/schedule'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import { momentText } from '../timeText'
import type { KnownTask } from './useTaskDetail'

export function taskName(translate: Translate, { task }: TaskDetail): string {
  return task?.ad?.name || translate('dev.unnamedAd')
}

export function taskCover({ task, items = [] }: KnownTask): string {
  const picture = task.ad?.coverUrl || items.find(({ type }) => type !== 'video')?.url
  const [first] = items
  return (
    optimizedImageUrl(picture, 'thumb-lg') ||
    (first?.type === 'video' ? videoSnapshotUrl(first.url, { w: 720 }) : '')
  )
}

export function taskBadge(translate: Translate, { task, group }: KnownTask): DeliveryBadge {
  const badge = deliveryBadge(translate, task, { live: true })
  if (badge) return badge
  if (group === 'history') return { label: translate('td.endNoReceipt'), tone: 'neutral' }
  return { label: translate(group === 'running' ? 'dev.statusRunning' : 'dev.statusUpcoming'), tone: 'brand' }
}

export function taskTimeText(translate: Translate, { task }: KnownTask): string {
  const start = translate('td.startAt', { time: momentText(task.startTime) })
  if (isOpenEndTime(task.endTime)) return start
  return `${start} · ${translate('td.endAt', { time: momentText(task.endTime) })}`
}

export function taskItemsText(translate: Translate, { task, items = [] }: KnownTask): string {
  const n = items.length
  const count = n > 1 ? translate('td.itemsLoop', { n }, n) : translate('td.itemsSingle')
  return `${count} · ${taskLengthText(translate, task.startTime, task.endTime)}`
}

function taskLengthText(translate: Translate, startTime: string, endTime: string): string {
  if (isOpenEndTime(endTime)) return translate('td.untilStopped')
  const minutes = Math.max(0, Math.round((Date.parse(endTime) - Date.parse(startTime)) / 60_000)) || 0
  return minutes < 120
    ? translate('td.maxMinutes', { n: minutes })
    : translate('td.maxHours', { h: Math.floor(minutes / 60), m: minutes % 60 })
}

/** Why and when it ended; empty while it lives. */
export function taskHistoryText(translate: Translate, { task, group }: KnownTask): string {
  if (group !== 'history') return ''
  const delivery = deliveryOf(task)
  const reason = endReasonText(translate, delivery?.endReason, delivery)
  return translate('td.historyLine', { reason, time: momentText(taskEndedAt(task)) })
}

/** Why the display could not take it over; empty when it could. */
export function taskFailureText(translate: Translate, { task }: KnownTask): string {
  const delivery = deliveryOf(task)
  if (delivery?.reason === 'device_failed') return failureReasonText(translate, delivery.failureReason)
  return delivery && endedInFailure(delivery)
    ? failureReasonText(
        translate,
        delivery.failureReason || delivery.stages?.find(({ type }) => type === 'failed')?.reason,
      )
    : ''
}

function endedInFailure({ ended, deviceStages, stage }: Delivery): boolean {
  return ended === true && deviceStages === 'reported' && stage === 'failed'
}

/** How a timed insert and the task that gives way to it go together; null for a task that has to do with none. */
export function insertTexts(
  translate: Translate,
  detail: KnownTask,
): { title: string; lines: string[] } | null {
  const { task, group, suspendedBy, resumeAfter } = detail
  if (group === 'history') return null
  const nameOf = ({ name }: { name: string }) => name || translate('dev.unnamedAd')
  if (task.temporary) {
    const next = resumeAfter ? [translate('td.resumeNext', { name: nameOf(resumeAfter) })] : []
    return {
      title: translate('td.tempTitle'),
      lines: [translate('td.tempDesc'), translate('td.resumeRule'), ...next],
    }
  }
  if (!suspendedBy) return null
  const insert = { name: nameOf(suspendedBy), time: momentText(suspendedBy.endTime) }
  return {
    title: translate('td.suspendTitle'),
    lines: [translate('td.suspendDesc'), translate('td.suspendBy', insert), translate('td.resumeRule')],
  }
}
