import { t } from '@/core/messages/catalog'
import { deliveryBadge, endReasonText, type DeliveryBadge } from '@/playback/delivery/deliveryTexts'
import type { AdPlayback, AdPlaybackTask } from './adPlayback'

const ENDED = new Map([
  ['cancelled', 'me.workWithdrawn'],
  ['replaced', 'td.endReplaced'],
  ['expired', 'td.endNoReceipt'],
])

/** What a work's playback is doing right now. Null where it says nothing: the work's own status counts then. */
export function workStatusLabel(playback?: AdPlayback | null): DeliveryBadge | null {
  if (!playback) return null
  const { state, primary, onScreen } = playback
  if (state === 'multiple') return { label: t('me.workMulti'), tone: 'success' }
  if (!primary) return null

  if (state === 'active') {
    if (onScreen) return { label: t('dev.rc.stage.playing'), tone: 'success' }
    const label = deliveryBadge({ delivery: primary })?.label
    return label ? { label, tone: primary.state === 'recovering' ? 'warning' : 'success' } : null
  }
  if (state !== 'ended') return null

  if (primary.endReason === 'stopped') return { label: endReasonText('stopped'), tone: 'neutral' }
  const text = primary.lastPlaybackAt ? 'me.workUsed' : ENDED.get(primary.endReason ?? '')
  return text ? { label: t(text), tone: 'neutral' } : null
}

export function isTaskOnScreen({ onScreen, delivery }: AdPlaybackTask): boolean {
  return onScreen && !delivery?.ended
}
