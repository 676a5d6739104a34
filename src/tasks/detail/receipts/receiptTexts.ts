/*
 * Turns the receipts of a delivery into texts at two depths: four steps with a description for the
 * merchant, and a longer list of stages with the evidence for each. Both read the same Delivery
 * and share the small predicates at the top, so they agree on what counts as played or reported.
 * Nothing is stored or changed here. In most functions the order of the checks is the rule: an end
 * goes before the state, and better evidence before weaker.
 */
import { formatMoment } from '@/core/format/time'
import { t, type Translate } from '@/core/messages/catalog'
import { playsEarlierVersion, type Delivery } from '@/playback/delivery/delivery'
import {
  deliveryBadge,
  deliveryStageDescription,
  endReasonText,
  failureReasonText,
} from '@/playback/delivery/deliveryTexts'
import { taskItemTitle, type TaskItem } from '@/playback/delivery/taskItem'
import { isOpenEndTime } from '@/playback/schedule/schedule'
import type { TimelineStep } from '@/ui/UiTimeline.vue'

/** How far the current version of a task got, and on what evidence. */
export interface Receipts {
  delivery: Delivery
  items: readonly TaskItem[]
  /** Of the task. */
  endTime: string
}

/**
 * Receipts of single stages are used only under this condition; otherwise they are passed over
 * even when present.
 */
const isReported = ({ deviceStages }: Delivery) => deviceStages === 'reported'
/**
 * An ended delivery does not count as playing, even if the flag is still set.
 */
const isPlayingNow = ({ playing, ended }: Delivery) => Boolean(playing && !ended)
const wasPlayed = ({ versionPlaybackAt, lastPlaying }: Delivery) => Boolean(versionPlaybackAt ?? lastPlaying)
/**
 * Undefined both when the display does not report stages and when this one has not arrived, so
 * callers treat the two alike.
 */
const receiptOf = (delivery: Delivery, stage: string) =>
  isReported(delivery) ? delivery.stages?.find(({ type }) => type === stage) : undefined

function playingItemText({ delivery, items }: Receipts): string {
  const n = delivery.lastPlaying?.itemIndex
  // Item numbers start at 1, so 0 and a missing number both mean that no item is known.
  if (!n) return ''
  // The list may not hold the reported number: with items 1 and 2, a report of 5 is told by its
  // number alone.
  const item = items.find(({ index }) => index === n)
  return item ? t('dev.rc.itemNamed', { n, name: taskItemTitle(item) }) : t('dev.rc.itemN', { n })
}

/** The four steps that a merchant follows. */
export function deliverySteps({ delivery, endTime }: Receipts): TimelineStep[] {
  const { acceptedAt, dispatchedAt, dispatchRecorded, ended, endedAt, stopConfirmedAt } = delivery
  const isPlaying = isPlayingNow(delivery)
  // While it plays, the time is that of the latest report; afterwards it is the playback time of
  // this version.
  const playedAt = isPlaying ? delivery.lastPlaying?.at : delivery.versionPlaybackAt
  // After the end, a confirmed stop gives the time before endedAt does. Before it, the planned end
  // is shown, or no time if the task is open-ended.
  const end = ended ? (stopConfirmedAt ?? endedAt) : isOpenEndTime(endTime) ? '' : endTime

  const step = (key: Parameters<Translate>[0], isDone: boolean, at = '') => ({
    label: t(key),
    at,
    time: formatMoment(at),
    state: isDone ? ('done' as const) : undefined,
  })
  // Without a dispatch time, a running delivery is still waiting, but an ended one can only be
  // called unconfirmed.
  const sent = dispatchedAt ? 'td.nDispatched' : ended ? 'td.nDispatchUnconfirmed' : 'td.nDispatchWaiting'
  const unplayed = ended ? 'td.nPlayUnconfirmed' : 'td.nPlayWaiting'
  const played = isPlaying ? 'td.nPlaying' : wasPlayed(delivery) ? 'td.nPlayed' : unplayed
  // The last step starts with the waiting label. Spreading a false value adds nothing, so the
  // label is replaced only after the end.
  return [
    step('td.nCreated', true, acceptedAt),
    {
      ...step(sent, Boolean(dispatchedAt), dispatchedAt),
      note: dispatchedAt && dispatchRecorded === false ? t('td.nDerived') : '',
    },
    { ...step(played, wasPlayed(delivery), playedAt), current: isPlaying },
    { ...step('td.nEndWaiting', Boolean(ended), end), ...(ended && { label: endText(delivery) }) },
  ]
}

function endText(delivery: Delivery): string {
  // As long as the stop is pending, the end reason would claim too much.
  return delivery.stopPending ? t('td.nStopPending') : endReasonText(delivery.endReason, delivery)
}

/** What the state of a delivery means for the merchant. */
export function deliveryDescription(receipts: Receipts): string {
  const { delivery } = receipts
  const { ended, state, playing, lastPlaying } = delivery
  // Must come first, since state and playing may still hold their last values after the end.
  if (ended) return endDescription(delivery)
  if (state === 'pending_dispatch') {
    return t('td.rPendingDesc', { time: formatMoment(delivery.listedAt) })
  }
  if (state === 'recovering') return recoveryDescription(delivery)
  const time = formatMoment(lastPlaying?.at)
  if (playing && lastPlaying) {
    const item = playingItemText(receipts)
    return item ? t('dev.rc.playingDesc', { time, item }) : t('dev.rc.playingDescNoItem', { time })
  }
  if (state === 'played') {
    // Reached when nothing is known to play now: the last item report is preferred to the bare
    // playback time.
    return lastPlaying
      ? t('dev.rc.lastPlayingDesc', { time })
      : t('td.rPlayedDesc', { time: formatMoment(delivery.versionPlaybackAt) })
  }
  return deliveryStageDescription(delivery)
}

function endDescription(delivery: Delivery): string {
  const { stopPending, stopConfirmedAt, lastPlaybackAt } = delivery
  // A pending stop hides any earlier playback, which is told only when there is no stop to tell
  // of.
  if (stopPending) return t('dev.rc.stopPendingDesc')
  if (stopConfirmedAt) return t('dev.rc.stopConfirmedDesc', { time: formatMoment(stopConfirmedAt) })
  return lastPlaybackAt ? t('td.rEndedDesc', { time: formatMoment(lastPlaybackAt) }) : t('td.rEndedNone')
}

function recoveryDescription({ reason, failureReason }: Delivery): string {
  switch (reason) {
    case 'device_failed':
      return t('dev.rc.failedDesc', { reason: failureReasonText(failureReason) })
    case 'device_stopped':
      return t('dev.rc.stoppedDesc')
    case 'device_offline':
      return t('td.rOfflineDesc')
    // Any other reason, or none, is told as a timeout.
    default:
      return t('td.rTimeoutDesc')
  }
}

/** The state in a few words. That a timed insert goes first says nothing about the delivery. */
export function deliveryStateText(delivery: Delivery): string {
  if (delivery.ended && !delivery.stopPending && delivery.stopConfirmedAt) {
    return t('dev.rc.stopConfirmed')
  }
  // The badge gets a copy with suspendedById set to 0, so an insert cannot take the place of the
  // delivery's own state.
  const badge = deliveryBadge({ delivery: { ...delivery, suspendedById: 0 } }, { live: true })
  return badge?.label ?? ''
}

export function evidenceText(delivery: Delivery): string {
  // An empty list of stages is no evidence from the display; the source is then a playback receipt
  // or, without one, the server.
  if (isReported(delivery) && delivery.stages?.length) return t('dev.rc.sourceDevice')
  return t(delivery.versionPlaybackAt || delivery.lastPlaybackAt ? 'td.rSourceReceipt' : 'td.rSourceServer')
}

/**
 * The order here is the order of the rows, between dispatch and playback.
 */
const DEVICE_STAGES = [
  ['received', 'td.sReceived'],
  ['preparing', 'td.sPreparing'],
  ['verified', 'td.sVerified'],
  ['applied', 'td.sApplied'],
] as const

/** Every stage with its evidence. */
export function stageSteps(receipts: Receipts): TimelineStep[] {
  const { delivery } = receipts
  // A delivery without a version is told as version 1.
  const { taskVersion: n = 1, dispatchedAt, stopConfirmedAt } = delivery
  const row = (label: string, isDone: boolean, note: string): TimelineStep => ({
    label,
    note,
    state: isDone ? 'done' : undefined,
  })
  const sent = delivery.dispatchRecorded ? 'td.sDispatchRecorded' : 'td.sDispatchListed'
  const steps = [
    row(t('td.sAccepted'), true, t('td.sAcceptedAt', { time: formatMoment(delivery.acceptedAt), n })),
    row(
      t('td.sDispatch'),
      Boolean(dispatchedAt),
      dispatchedAt ? t(sent, { time: formatMoment(dispatchedAt) }) : t('td.sDispatchWaiting'),
    ),
    ...DEVICE_STAGES.map(([stage, label]) => {
      // Without a receipt the row stays, open and with a note saying so, so the list keeps its
      // length.
      const receipt = receiptOf(delivery, stage)
      const times = { time: formatMoment(receipt?.at), recorded: formatMoment(receipt?.recordedAt) }
      const note = receipt ? t('dev.rc.stageAt', times) : t('td.sNoReceipt')
      return row(t(label), receipt !== undefined, note)
    }),
    row(t('td.sPlayback'), wasPlayed(delivery), playbackNote(receipts)),
  ]
  const failed = receiptOf(delivery, 'failed')
  // Failure is no regular stage: its row is added only when reported, as an eighth after the seven
  // fixed ones.
  if (failed) {
    const reason = failureReasonText(failed.reason)
    const note = t('dev.rc.failedNote', { time: formatMoment(failed.at), reason })
    steps.push({ label: t('dev.rc.stage.failed'), note, state: 'failed' })
  }
  const wasStopped = delivery.ended && delivery.endReason === 'stopped' && isReported(delivery)
  // An end marked "stopped" with neither a pending nor a confirmed stop gets no row. If both are
  // set, the confirmation decides the note and the state.
  if (wasStopped && (delivery.stopPending || stopConfirmedAt)) {
    const note = stopConfirmedAt
      ? t('dev.rc.stopConfirmedNote', { time: formatMoment(stopConfirmedAt) })
      : t('dev.rc.stopWaiting')
    steps.push(row(t('dev.rc.stopRow'), Boolean(stopConfirmedAt), note))
  }
  return steps
}

function playbackNote(receipts: Receipts): string {
  const { delivery } = receipts
  const { lastPlaying, playing, versionPlaybackAt, lastPlaybackAt } = delivery
  // The display's own report names the item and goes first. Next comes the playback time of this
  // version, and last a playback that is told as a previous one.
  if (isReported(delivery) && lastPlaying) {
    const time = formatMoment(lastPlaying.at)
    const item = playingItemText(receipts)
    if (!item) return t(playing ? 'dev.rc.playingNoteNoItem' : 'dev.rc.lastPlayingNoteNoItem', { time })
    return t(playing ? 'dev.rc.playingNote' : 'dev.rc.lastPlayingNote', { time, item })
  }
  if (versionPlaybackAt) return t('td.sPlaybackAt', { time: formatMoment(versionPlaybackAt) })
  return lastPlaybackAt
    ? t('td.sPreviousPlayback', { time: formatMoment(lastPlaybackAt) })
    : t('td.sNoPlayback')
}

/** The display still runs an older version of the task; empty when it does not. */
export function pendingVersionText(delivery: Delivery): string {
  // With 3 applied and 4 wanted, both numbers are told. The zeros only fill in for missing
  // versions; playsEarlierVersion judges the delivery itself.
  const { appliedVersion: applied = 0, taskVersion: n = 0 } = delivery
  return playsEarlierVersion(delivery) ? t('dev.rc.pendingEffect', { applied, n }) : ''
}

export function lastEventText({ lastEventAt, taskVersion: n = 1 }: Delivery): string {
  return t('td.lastEvent', { time: formatMoment(lastEventAt), n })
}

export const tellsNoStages = (delivery: Delivery) => !isReported(delivery)
