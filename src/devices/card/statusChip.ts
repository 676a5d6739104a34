/*
 * Picks the one chip that sums up a display. The connection is judged first, and only an online
 * display whose tasks have been read goes on to playbackChip, where the first matching case wins.
 */
import { t } from '@/core/messages/catalog'
import type { Delivery } from '@/playback/delivery/delivery'
import { deliveryStageDescription, deliveryStageText } from '@/playback/delivery/deliveryTexts'
import type { DisplayState } from '../displayState'

export interface DeviceStatusChip {
  label: string
  tone: 'muted' | 'offline' | 'warn' | 'online' | 'error' | 'idle'
  /** What that means or what to do; empty when the label says it all. */
  tip: string
  tipTone: 'neutral' | 'warning' | 'error'
}

/** How a display does, in a word and a sentence, or null when there is nothing to say yet. */
export function statusChip(state: DisplayState): DeviceStatusChip | null {
  switch (state.connection) {
    case 'network':
      return chip('muted', t('dev.badgeUnconfirmed'), t('dev.tipNetwork'))
    case 'unavailable':
      return chip('muted', t('dev.badgeUnavailable'), t('dev.tipStale'))
    case 'offline':
      return chip('offline', t('dev.offline'), t('dev.tipOffline'), 'warning')
    case 'unknown':
      return null
    case 'online':
      // Until the tasks are read, an idle chip would claim too much, so there is none.
      return state.tasksRead === 'done' ? playbackChip(state) : null
  }
}

function playbackChip({ device, tasks, playing, summary }: DisplayState): DeviceStatusChip {
  // Stands before playing: a display that still plays while its stop is pending shows the pending
  // stop.
  if (device.delivery?.stopPending) {
    return chip('warn', t('dev.rc.stopPending'), t('dev.rc.stopPendingDesc'), 'warning')
  }
  if (playing) return chip('online', t('dev.rc.stage.playing'))

  // Tasks without a delivery drop out here, as flatMap flattens the empty array away.
  const deliveries = tasks.flatMap(({ delivery }) => delivery ?? [])
  const underWay = deliveries.find(isUnderWay)
  if (underWay) {
    return chip('warn', deliveryStageText(underWay.stage), deliveryStageDescription(underWay))
  }
  // A failure of any task shows, but only when nothing plays or is under way.
  if (deliveries.some(({ reason }) => reason === 'device_failed')) {
    return chip('error', t('dev.rc.cardFailed'), t('dev.rc.tipFailed'), 'error')
  }
  // A task that is due now without word from the display is unconfirmed, not idle.
  return summary.kind === 'current'
    ? chip('muted', t('dev.playPending'), t('dev.noReceipt'))
    : chip('idle', t('dev.badgeIdle'), t('dev.tipIdle'))
}

const STAGES_UNDER_WAY = ['received', 'preparing', 'verified', 'applied']

/**
 * A missing stage becomes an empty string, which is not in the list. A recovering delivery does
 * not count either, whatever its stage.
 */
function isUnderWay({ deviceStages, state, stage = '' }: Delivery): boolean {
  return deviceStages === 'reported' && state === 'dispatching' && STAGES_UNDER_WAY.includes(stage)
}

function chip(
  tone: DeviceStatusChip['tone'],
  label: string,
  tip = '',
  tipTone: DeviceStatusChip['tipTone'] = 'neutral',
): DeviceStatusChip {
  return { label, tone, tip, tipTone }
}
