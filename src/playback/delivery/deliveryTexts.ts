import { t } from '@/core/messages/catalog'
import type { OverviewRepresentative } from '../schedule/scheduleOverview'
import type { Delivery } from './delivery'

export interface DeliveryBadge {
  label: string
  tone: 'neutral' | 'brand' | 'success' | 'warning'
}

const END_REASONS = new Map([
  ['stopped', 'td.endStopped'],
  ['cancelled', 'td.endCancelled'],
  ['replaced', 'td.endReplaced'],
  ['completed', 'td.endCompleted'],
])

const FAILURE_REASONS = new Map([
  ['media_download_failed', 'dev.rc.reason.media_download_failed'],
  ['media_size_mismatch', 'dev.rc.reason.media_size_mismatch'],
  ['media_unsupported', 'dev.rc.reason.media_unsupported'],
  ['storage_insufficient', 'dev.rc.reason.storage_insufficient'],
  ['apply_failed', 'dev.rc.reason.apply_failed'],
])

const STAGES = new Map([
  ['received', 'dev.rc.stage.received'],
  ['preparing', 'dev.rc.stage.preparing'],
  ['verified', 'dev.rc.stage.verified'],
  ['applied', 'dev.rc.stage.applied'],
  ['playing', 'dev.rc.stage.playing'],
  ['failed', 'dev.rc.stage.failed'],
  ['stopped', 'dev.rc.stage.stopped'],
])

const STAGE_DESCRIPTIONS = new Map([
  ['received', 'dev.rc.desc.received'],
  ['preparing', 'dev.rc.desc.preparing'],
  ['verified', 'dev.rc.desc.verified'],
  ['applied', 'dev.rc.desc.applied'],
  ['stopped', 'dev.rc.desc.stopped'],
])

/** A task's state in a word or two. `live` lets what is on screen now win over the delivery. */
export function deliveryBadge(
  task: { delivery?: Delivery | null },
  { live = false } = {},
): DeliveryBadge | null {
  const { delivery } = task
  if (!delivery) return null
  if (delivery.ended) {
    const label = endReasonText(delivery.endReason, delivery)
    return { label, tone: delivery.stopPending ? 'warning' : 'neutral' }
  }
  if (delivery.suspendedById) return { label: t('td.suspended'), tone: 'neutral' }
  if (live && delivery.playing) return { label: t('dev.rc.stage.playing'), tone: 'success' }

  switch (delivery.state) {
    case 'pending_dispatch':
      return { label: t('td.statePending'), tone: 'neutral' }
    case 'dispatching':
      return { label: deliveryStageText(reportedStage(delivery)), tone: 'brand' }
    case 'played':
      return { label: t('td.statePlayed'), tone: 'success' }
    case 'recovering': {
      const hasFailed = delivery.reason === 'device_failed'
      return { label: t(hasFailed ? 'dev.rc.failedBadge' : 'td.stateRecovering'), tone: 'warning' }
    }
    default:
      return null
  }
}

/**
 * Why a task ended. Whatever ended it, a display that has not confirmed that may still show it. When nobody ended it,
 * the reason depends on whether it was ever seen playing.
 */
export function endReasonText(reason?: string, delivery?: Delivery | null): string {
  if (delivery?.stopPending) return t('dev.rc.stopPending')
  const expired = delivery?.lastPlaybackAt ? 'td.endExpired' : 'td.endNoReceipt'
  return t(END_REASONS.get(reason ?? '') ?? expired)
}

/** The same for a task in the overview of all displays. */
export function historyEndBadge({ endReason = '', delivery }: OverviewRepresentative): DeliveryBadge {
  return delivery?.stopPending
    ? { label: t('dev.rc.stopPending'), tone: 'warning' }
    : { label: t(END_REASONS.get(endReason) ?? 'td.endExpired'), tone: 'neutral' }
}

export function failureReasonText(reason?: string): string {
  return t(FAILURE_REASONS.get(reason ?? '') ?? 'dev.rc.reason.other')
}

function reportedStage({ deviceStages, stage }: Delivery): string | undefined {
  return deviceStages === 'reported' ? stage : undefined
}

/** A stage that a newer display may report and this app does not know reads as being sent. */
export function deliveryStageText(stage?: string): string {
  return t(STAGES.get(stage ?? '') ?? 'td.stateDispatching')
}

/** What the reported stage of a task on its way means for the merchant. */
export function deliveryStageDescription(delivery: Delivery): string {
  const stage = reportedStage(delivery) ?? ''
  if (stage === 'failed') {
    const reason = delivery.failureReason ?? delivery.stages?.findLast(({ type }) => type === stage)?.reason
    return t('dev.rc.failedDesc', { reason: failureReasonText(reason) })
  }
  return t(STAGE_DESCRIPTIONS.get(stage) ?? 'td.rDispatchingDesc')
}
