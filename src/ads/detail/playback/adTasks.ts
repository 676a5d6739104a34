import type { Ad } from '@/core/api/adRecord'
import { formatDateTime } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { deliveryBadge, endReasonText } from '@/playback/delivery/deliveryTexts'
import { isOpenEndTime } from '@/playback/schedule/schedule'
import type { Badge } from '@/ui/tone'
import { currentTasks, playsOtherVersion, type AdPlaybackTask } from '../../adPlayback'
import { isTaskOnScreen } from '../../playbackStatus'

/** What a merchant reads about one task that plays a work. */
export interface AdTaskTexts {
  /** What a press does. */
  label: string
  display: string
  badges: Badge[]
  /** Empty for a task that has ended. */
  place: string
  origin: string
  time: string
  isLit: boolean
}

const timeText = (time: string) => formatDateTime(time) || '-'

export function adTaskTexts(task: AdPlaybackTask, adId: number): AdTaskTexts {
  const { delivery, direct, taskName } = task
  const hasEnded = Boolean(delivery?.ended)
  return {
    label: t('td.viewDetail', { name: taskName || t('adDetail.unnamed') }),
    display: task.deviceName || t('adDetail.deviceFallback', { id: task.deviceId }),
    badges: hasEnded ? [endedBadge(task)] : currentBadges(task, adId),
    place: hasEnded ? '' : joined(task.storeName, task.placement || t('adDetail.work.noPlacement')),
    origin: direct ? t('adDetail.work.direct') : t('adDetail.work.deviceTask', { name: taskName }),
    time: spanText(task),
    isLit: !hasEnded && Boolean(delivery?.deviceOnline),
  }
}

/** None for a state that only a newer service knows. */
function currentBadges(task: AdPlaybackTask, adId: number): Badge[] {
  const label = isTaskOnScreen(task) ? t('dev.rc.stage.playing') : deliveryBadge(task)?.label
  const badges: Badge[] = []
  if (label) badges.push({ label, tone: task.delivery?.state === 'recovering' ? 'warning' : 'success' })
  if (playsOtherVersion(task, adId)) {
    badges.push({ label: t('adDetail.work.olderVersion'), tone: 'warning' })
  }
  return badges
}

function endedBadge({ delivery, direct }: AdPlaybackTask): Badge {
  const isUnconfirmed = delivery?.stopPending === true
  const wasWithdrawn = direct && delivery?.endReason === 'cancelled' && !isUnconfirmed
  const label = wasWithdrawn ? t('me.workWithdrawn') : endReasonText(delivery?.endReason, delivery)
  return { label, tone: isUnconfirmed ? 'warning' : 'neutral' }
}

function spanText({ startTime, endTime }: AdPlaybackTask): string {
  const start = timeText(startTime)
  return isOpenEndTime(endTime)
    ? joined(t('adDetail.work.startFrom', { start }), t('adDetail.work.untilStopped'))
    : `${start} – ${timeText(endTime)}`
}

/** Published from the work itself and not begun: only these can be taken back from its page. */
export function withdrawableTasks(work: Ad): AdPlaybackTask[] {
  return currentTasks(work).filter(({ direct, started }) => direct && !started)
}

export function hasStartedDirectTask(work: Ad): boolean {
  return currentTasks(work).some(({ direct, started }) => direct && started)
}
