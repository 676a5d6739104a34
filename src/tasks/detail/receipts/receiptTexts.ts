import type { Delivery } from '@/playback/delivery/delivery'
import type { Translate } from '@/core/messages/catalog'
import {
  deliveryBadge,
  deliveryStageDescription,
  endReasonText,
  failureReasonText,
} from '@/playback/delivery/deliveryTexts'
import { taskItemTitle, type TaskItem } from '@/playback/delivery/taskItem'
import { isOpenEndTime } from '@/playback/schedule/schedule'
import type { TimelineStep } from '@/ui/UiTimeline.vue'
import { momentText } from '../../timeText'

/** How far the current version of a task got, and on what evidence. */
export interface Receipts {
  delivery: Delivery
  items: readonly TaskItem[]
  /** Of the task. */
  endTime: string
}

const isReported = ({ deviceStages }: Delivery) => deviceStages === 'reported'
const isPlayingNow = ({ playing, ended }: Delivery) => Boolean(playing && !ended)
const wasPlayed = ({ versionPlaybackAt, lastPlaying }: Delivery) => Boolean(versionPlaybackAt ?? lastPlaying)
const receiptOf = (delivery: Delivery, stage: string) =>
  isReported(delivery) ? delivery.stages?.find(({ type }) => type === stage) : undefined

function playingItemText(translate: Translate, { delivery, items }: Receipts): string {
  const n = delivery.lastPlaying?.itemIndex
  if (!n) return ''
  const item = items.find(({ index }) => index === n)
  return item
    ? translate('dev.rc.itemNamed', { n, name: taskItemTitle(translate, item) })
    : translate('dev.rc.itemN', { n })
}

/** The four steps that a merchant follows. */
export function deliverySteps(translate: Translate, { delivery, endTime }: Receipts): TimelineStep[] {
  const { acceptedAt, dispatchedAt, dispatchRecorded, ended, endedAt, stopConfirmedAt } = delivery
  const isPlaying = isPlayingNow(delivery)
  const playedAt = isPlaying ? delivery.lastPlaying?.at : delivery.versionPlaybackAt
  const end = ended ? (stopConfirmedAt ?? endedAt) : isOpenEndTime(endTime) ? '' : endTime

  const step = (key: Parameters<Translate>[0], isDone: boolean, at = '') => ({
    ...{ label: translate(key), at, time: momentText(at) },
    state: isDone ? ('done' as const) : undefined,
  })
  const sent = dispatchedAt ? 'td.nDispatched' : ended ? 'td.nDispatchUnconfirmed' : 'td.nDispatchWaiting'
  const unplayed = ended ? 'td.nPlayUnconfirmed' : 'td.nPlayWaiting'
  const played = isPlaying ? 'td.nPlaying' : wasPlayed(delivery) ? 'td.nPlayed' : unplayed
  return [
    step('td.nCreated', true, acceptedAt),
    {
      ...step(sent, Boolean(dispatchedAt), dispatchedAt),
      note: dispatchedAt && dispatchRecorded === false ? translate('td.nDerived') : '',
    },
    { ...step(played, wasPlayed(delivery), playedAt), current: isPlaying },
    { ...step('td.nEndWaiting', Boolean(ended), end), ...(ended && { label: endText(translate, delivery) }) },
  ]
}

function endText(translate: Translate, delivery: Delivery): string {
  return delivery.stopPending
    ? translate('td.nStopPending')
    : endReasonText(translate, delivery.endReason, delivery)
}

/** What the state of a delivery means for the merchant. */
export function deliveryDescription(translate: Translate, receipts: Receipts): string {
  const { delivery } = receipts
  const { ended, state, playing, lastPlaying } = delivery
  if (ended) return endDescription(translate, delivery)
  if (state === 'pending_dispatch') {
    return translate('td.rPendingDesc', { time: momentText(delivery.listedAt) })
  }
  if (state === 'recovering') return recoveryDescription(translate, delivery)
  const time = momentText(lastPlaying?.at)
  if (playing && lastPlaying) {
    const item = playingItemText(translate, receipts)
    return item
      ? translate('dev.rc.playingDesc', { time, item })
      : translate('dev.rc.playingDescNoItem', { time })
  }
  if (state === 'played') {
    return lastPlaying
      ? translate('dev.rc.lastPlayingDesc', { time })
      : translate('td.rPlayedDesc', { time: momentText(delivery.versionPlaybackAt) })
  }
  return deliveryStageDescription(translate, delivery)
}

function endDescription(translate: Translate, delivery: Delivery): string {
  const { stopPending, stopConfirmedAt, lastPlaybackAt } = delivery
  if (stopPending) return translate('dev.rc.stopPendingDesc')
  if (stopConfirmedAt) return translate('dev.rc.stopConfirmedDesc', { time: momentText(stopConfirmedAt) })
  return lastPlaybackAt
    ? translate('td.rEndedDesc', { time: momentText(lastPlaybackAt) })
    : translate('td.rEndedNone')
}

function recoveryDescription(translate: Translate, { reason, failureReason }: Delivery): string {
  switch (reason) {
    case 'device_failed':
      return translate('dev.rc.failedDesc', { reason: failureReasonText(translate, failureReason) })
    case 'device_stopped':
      return translate('dev.rc.stoppedDesc')
    case 'device_offline':
      return translate('td.rOfflineDesc')
    default:
      return translate('td.rTimeoutDesc')
  }
}

/** The state in a few words. That a timed insert goes first says nothing about the delivery. */
export function deliveryStateText(translate: Translate, delivery: Delivery): string {
  if (delivery.ended && !delivery.stopPending && delivery.stopConfirmedAt) {
    return translate('dev.rc.stopConfirmed')
  }
  const badge = deliveryBadge(translate, { delivery: { ...delivery, suspendedById: 0 } }, { live: true })
  return badge?.label ?? ''
}

export function evidenceText(translate: Translate, delivery: Delivery): string {
  if (isReported(delivery) && delivery.stages?.length) return translate('dev.rc.sourceDevice')
  return translate(
    delivery.versionPlaybackAt || delivery.lastPlaybackAt ? 'td.rSourceReceipt' : 'td.rSourceServer',
  )
}

const DEVICE_STAGES = [
  ['received', 'td.sReceived'],
  ['preparing', 'td.sPreparing'],
  ['verified', 'td.sVerified'],
  ['applied', 'td.sApplied'],
] as const

/** Every stage with its evidence. */
export function stageSteps(translate: Translate, receipts: Receipts): TimelineStep[] {
  const { delivery } = receipts
  const { taskVersion: n = 1, dispatchedAt, stopConfirmedAt } = delivery
  const row = (label: string, isDone: boolean, note: string): TimelineStep => ({
    ...{ label, note },
    state: isDone ? 'done' : undefined,
  })
  const sent = delivery.dispatchRecorded ? 'td.sDispatchRecorded' : 'td.sDispatchListed'
  const steps = [
    row(
      translate('td.sAccepted'),
      true,
      translate('td.sAcceptedAt', { time: momentText(delivery.acceptedAt), n }),
    ),
    row(
      translate('td.sDispatch'),
      Boolean(dispatchedAt),
      dispatchedAt ? translate(sent, { time: momentText(dispatchedAt) }) : translate('td.sDispatchWaiting'),
    ),
    ...DEVICE_STAGES.map(([stage, label]) => {
      const receipt = receiptOf(delivery, stage)
      const times = { time: momentText(receipt?.at), recorded: momentText(receipt?.recordedAt) }
      const note = receipt ? translate('dev.rc.stageAt', times) : translate('td.sNoReceipt')
      return row(translate(label), receipt !== undefined, note)
    }),
    row(translate('td.sPlayback'), wasPlayed(delivery), playbackNote(translate, receipts)),
  ]
  const failed = receiptOf(delivery, 'failed')
  if (failed) {
    const reason = failureReasonText(translate, failed.reason)
    const note = translate('dev.rc.failedNote', { time: momentText(failed.at), reason })
    steps.push({ label: translate('dev.rc.stage.failed'), note, state: 'failed' })
  }
  const wasStopped = delivery.ended && delivery.endReason === 'stopped' && isReported(delivery)
  if (wasStopped && (delivery.stopPending || stopConfirmedAt)) {
    const note = stopConfirmedAt
      ? translate('dev.rc.stopConfirmedNote', { time: momentText(stopConfirmedAt) })
      : translate('dev.rc.stopWaiting')
    steps.push(row(translate('dev.rc.stopRow'), Boolean(stopConfirmedAt), note))
  }
  return steps
}

function playbackNote(translate: Translate, receipts: Receipts): string {
  const { delivery } = receipts
  const { lastPlaying, playing, versionPlaybackAt, lastPlaybackAt } = delivery
  if (isReported(delivery) && lastPlaying) {
    const time = momentText(lastPlaying.at)
    const item = playingItemText(translate, receipts)
    if (!item)
      return translate(playing ? 'dev.rc.playingNoteNoItem' : 'dev.rc.lastPlayingNoteNoItem', { time })
    return translate(playing ? 'dev.rc.playingNote' : 'dev.rc.lastPlayingNote', { time, item })
  }
  if (versionPlaybackAt) return translate('td.sPlaybackAt', { time: momentText(versionPlaybackAt) })
  return lastPlaybackAt
    ? translate('td.sPreviousPlayback', { time: momentText(lastPlaybackAt) })
    : translate('td.sNoPlayback')
}

/** The display still runs an older version of the task; empty when it does not. */
export function pendingVersionText(translate: Translate, delivery: Delivery): string {
  const { ended, appliedVersion: applied, taskVersion: n = 0 } = delivery
  return !ended && isReported(delivery) && applied && applied < n
    ? translate('dev.rc.pendingEffect', { applied, n })
    : ''
}

export function lastEventText(translate: Translate, { lastEventAt, taskVersion: n = 1 }: Delivery): string {
  return translate('td.lastEvent', { time: momentText(lastEventAt), n })
}

export const tellsNoStages = (delivery: Delivery) => !isReported(delivery)
