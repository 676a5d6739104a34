import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { deliveryBadge, endReasonText, type DeliveryBadge } from '@/playback/delivery/deliveryTexts'
import { adPlayback, outdatedTasks, type AdPlayback, type AdPlaybackTask } from './adPlayback'

const ENDED = new Map([
  ['cancelled', 'me.workWithdrawn'],
  ['replaced', 'td.endReplaced'],
  ['expired', 'td.endNoReceipt'],
])

/** What a work's playback is doing right now. Null where it says nothing: the work's own status counts then. */
export function workStatusLabel(work: Pick<Ad, 'id' | 'playback'>): DeliveryBadge | null {
  const playback = adPlayback(work)
  if (!playback) return null
  const outdated = outdatedTasks(work)
  if (outdated.length) {
    const isSeen = outdated.some(isTaskOnScreen)
    return { label: t(isSeen ? 'adDetail.earlierPlaying' : 'adDetail.earlierInUse'), tone: 'warning' }
  }
  const { state, primary, onScreen } = playback
  if (state === 'multiple') return { label: t('me.workMulti'), tone: 'success' }
  if (state === 'ended') return endedBadge(playback)
  if (!primary || state !== 'active') return null

  if (onScreen) return { label: t('dev.rc.stage.playing'), tone: 'success' }
  const label = deliveryBadge({ delivery: primary })?.label
  return label ? { label, tone: primary.state === 'recovering' ? 'warning' : 'success' } : null
}

function endedBadge({ primary, tasks = [] }: AdPlayback): DeliveryBadge | null {
  const deliveries = [primary, ...tasks.map(({ delivery }) => delivery)]
  if (deliveries.some((delivery) => delivery?.stopPending)) {
    return { label: t('dev.rc.stopPending'), tone: 'warning' }
  }
  if (primary?.endReason === 'stopped') return { label: endReasonText('stopped'), tone: 'neutral' }
  const text = primary?.lastPlaybackAt ? 'me.workUsed' : ENDED.get(primary?.endReason ?? '')
  return text ? { label: t(text), tone: 'neutral' } : null
}

export function isTaskOnScreen({ onScreen, delivery }: AdPlaybackTask): boolean {
  return onScreen && !delivery?.ended
}
